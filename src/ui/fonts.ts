import { useFonts } from 'expo-font';
import { components } from './primitives/componentTokens';

const READER_FACE = components.reader.font.options['tsanger-yumo'].nativeFamily;

/** The reader's optional typeface. Each builder needs a licence for it, so the file may be missing. */
function readerFace(): Record<string, number> {
  try {
    return { [READER_FACE]: require('../../assets/fonts/TsangerYuMo-W02.ttf') };
  } catch {
    return {};
  }
}

export const BUNDLED_FONT_FILES = readerFace();
export const BUNDLED_FONT_NAMES = Object.keys(BUNDLED_FONT_FILES);
export const TOKEN_BUNDLED_FONT_NAMES = [READER_FACE];

/** The app can start once `loaded` is true or `error` is set. */
export function useAppFonts() {
  const [loaded, error] = useFonts(BUNDLED_FONT_FILES);
  return { loaded, error };
}
