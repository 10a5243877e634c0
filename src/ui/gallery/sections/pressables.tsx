import { useState } from 'react';
import { View } from 'react-native';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { HeartIcon } from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

/** The coloured squares are the touch areas. In the layout, the buttons are only as large as their icons. */
function Content() {
  const { colors, spacing } = useTheme();
  const [pressed, setPressed] = useState(0);
  const count = () => setPressed(pressed + 1);
  const seen = { backgroundColor: colors['danger.fill'] };
  return (
    <>
      <Text>按下 {pressed} 次</Text>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[8], padding: spacing[3] }}>
        {[16, 24, 28, 44].map((size) => (
          <Pressable44
            key={size}
            visualSize={size}
            accessibilityLabel={`${size}`}
            onPress={count}
            style={seen}
          >
            <Icon icon={HeartIcon} size={size} />
          </Pressable44>
        ))}
      </View>
      <View style={{ flexDirection: 'row', paddingVertical: spacing[3] }}>
        <Pressable44 hitSlop={{ top: 12, bottom: 12, left: 0, right: 0 }} onPress={count} style={seen}>
          <Text tone="link">上下各多出 12 点的文字链接</Text>
        </Pressable44>
      </View>
    </>
  );
}

export const pressables: GallerySection = { title: 'Touch boxes', Content };
