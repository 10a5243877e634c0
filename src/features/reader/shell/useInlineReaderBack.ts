import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

/** The steps that a back button or a back gesture takes. Links and notifications go elsewhere, and are let through. */
const STEPS_BACK = ['GO_BACK', 'POP'];

/** While a reader is open inside a screen, a step back closes the reader and not the screen. */
export function useInlineReaderBack(active: boolean, onBack: () => void): void {
  const navigation = useNavigation();
  const close = useEffectEvent(onBack);
  useEffect(() => {
    if (!active) return;
    return navigation.addListener('beforeRemove', (event) => {
      if (!STEPS_BACK.includes(event.data.action.type)) return;
      event.preventDefault();
      close();
    });
  }, [active, navigation]);
}
