import { StyleSheet, View } from 'react-native';
import { useSafeAreaFrame, useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAndroidBackHandler } from '@/shell/useAndroidBackHandler';
import { LoadingState } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import {
  type ContentRotation,
  rotatedInsets,
  rotatedStageStyle,
} from '../../player/rotation/gravityRotation';
import { ExitButton } from '../../player/stage/FullscreenFrame';

interface FullscreenLoadingProps {
  rotation: ContentRotation;
  onExit: () => void;
}

/** Shown in fullscreen while the next video is loading. */
export function FullscreenLoading({ rotation, onExit }: FullscreenLoadingProps) {
  const { colors } = useTheme();
  const window = useSafeAreaFrame();
  const insets = useSafeAreaInsets();
  useAndroidBackHandler(() => {
    onExit();
    return true;
  });
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: colors['bg.canvas'] }]}>
      <View style={rotatedStageStyle({ container: window, window, rotation })}>
        <LoadingState label="加载本合集" rows={0} />
        <ExitButton insets={rotatedInsets(insets, rotation)} onPress={onExit} />
      </View>
    </View>
  );
}
