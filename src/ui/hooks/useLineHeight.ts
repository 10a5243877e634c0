import { dynamicType, type TypographyRole, typography } from '../theme';
import { useFontScale } from './useFontScale';

/** The height of one line of text at the user's text size. */
export const useLineHeight = (role: TypographyRole): number =>
  typography(role).lineHeight * Math.min(useFontScale(), dynamicType.uiMaxScale);
