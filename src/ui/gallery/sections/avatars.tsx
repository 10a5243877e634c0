import { View } from 'react-native';
import { APP_WEB_ORIGIN } from '@/core/contract/origins';
import { ProfileAvatar } from '@/ui/ProfileAvatar';
import { useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

const NAMES = ['林晚舟', ' anna', '😀 你好', 'Wren', ''];
const SIZES = [32, 36, 44, 56, 72];

function Content() {
  const { spacing } = useTheme();
  const row = { flexDirection: 'row', alignItems: 'center', gap: spacing[3] } as const;
  return (
    <>
      <View style={row}>
        {SIZES.map((size, index) => (
          <ProfileAvatar key={size} name={NAMES[index] ?? ''} size={size} />
        ))}
      </View>
      <View style={row}>
        {SIZES.map((size) => (
          <ProfileAvatar key={size} name="林晚舟" size={size} url={`${APP_WEB_ORIGIN}/avatar.png`} />
        ))}
      </View>
    </>
  );
}

export const avatars: GallerySection = { title: 'Avatars', Content };
