import { useNavigation } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';

/** A back button or a back gesture. Notifications and links close pages too, but no page asks for it. */
const isStepBack = ({ type, source }: { type: string; source?: string }) =>
  type === 'GO_BACK' || (type === 'POP' && source !== undefined);

/** While a reader is open inside a screen, a step back closes the reader and not the screen. */
export function useInlineReaderBack(active: boolean, onBack: () => void): void {
  const navigation = useNavigation();
  usePreventRemove(active, ({ data: { action } }) => {
    if (isStepBack(action)) onBack();
    else navigation.dispatch(action);
  });
}
