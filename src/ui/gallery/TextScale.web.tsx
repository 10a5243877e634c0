import { View } from 'react-native';
import { Pressable44, Text } from '@/ui/primitives';

const scale = new URLSearchParams(location.search).get('scale');
if (scale) document.documentElement.style.fontSize = `${16 * Number(scale)}px`;

/** Reloads the gallery with enlarged text, as a user's browser settings would show it. */
export function TextScale() {
  return (
    <View style={{ flexDirection: 'row', gap: 24 }}>
      {['1', '1.3', '1.6'].map((choice) => (
        <Pressable44
          key={choice}
          hitSlop={{ top: 12, bottom: 12, left: 12, right: 12 }}
          onPress={() => {
            location.search = `scale=${choice}`;
          }}
        >
          <Text tone={choice === (scale ?? '1') ? 'primary' : 'link'}>{choice}×</Text>
        </Pressable44>
      ))}
    </View>
  );
}
