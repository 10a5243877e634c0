import { useEffect } from 'react';
import { setAndroidWindowBackground } from '@/core/platform/android/system';
import { useTheme } from '@/ui/theme';

/** Gives the window behind all screens the theme's background colour. */
export function useAndroidWindowBackground(): void {
  const background = useTheme().colors['bg.canvas'];
  useEffect(() => {
    setAndroidWindowBackground(background);
  }, [background]);
}
