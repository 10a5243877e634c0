import { useEffect } from 'react';
import { setAndroidWindowBackground } from '@/core/platform/android/system';
import { useTheme } from '@/ui/theme';

/** Keeps what lies behind all screens in the colour of the theme. */
export function useAndroidWindowBackground(): void {
  const background = useTheme().colors['bg.canvas'];
  useEffect(() => {
    setAndroidWindowBackground(background);
  }, [background]);
}
