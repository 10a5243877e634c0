import { isRecord } from '@/core/isRecord';
import { components } from '@/ui/primitives/tokens';
import type { ReaderSettings } from './settings';

// The settings of the reader. They belong to the device, and stay the same for all users.

const { settings: tokens, font: fontTokens } = components.reader;

export const READER_FONT_SIZE_OPTIONS: readonly number[] = tokens.fontSize.options;
export const READER_LINE_HEIGHT_OPTIONS: readonly number[] = tokens.lineHeight.options;
export const READER_LETTER_SPACING_OPTIONS: readonly number[] = tokens.letterSpacing.options;
export const READER_PAGE_WIDTH_OPTIONS = tokens.pageWidth.options;
export const READER_ALIGNMENT_OPTIONS = tokens.alignment.options;
export const READER_BACKGROUND_OPTIONS = tokens.background.options;
export const READER_TEXT_COLOR_OPTIONS = tokens.textColor.options;

export const READER_FONT_SIZE_MIN = Math.min(...READER_FONT_SIZE_OPTIONS);
export const READER_FONT_SIZE_MAX = Math.max(...READER_FONT_SIZE_OPTIONS);

export const READER_SYSTEM_FONT_ID = 'system';
export const READER_CUSTOM_FONT_ID = 'tsanger-yumo';
export const READER_FONT_FAMILY = fontTokens.options[READER_CUSTOM_FONT_ID].nativeFamily;

type Background = ReaderSettings['background'];
type TextColor = ReaderSettings['textColor'];

export const DEFAULT_READER_SETTINGS: ReaderSettings = {
  fontSize: tokens.fontSize.default,
  lineHeight: tokens.lineHeight.default,
  letterSpacing: tokens.letterSpacing.default,
  pageWidth: tokens.pageWidth.default,
  background: tokens.background.default,
  textColor: tokens.textColor.default,
  paragraphSpacing: tokens.paragraphSpacing.value,
  alignment: tokens.alignment.default,
  fontId: fontTokens.defaultId,
  fontSelection: 'default',
};

/**
 * The option nearest to `value`. If two are equally near, `reference` wins over any other, and the smaller option over
 * the larger one.
 */
export function nearestOption(options: readonly number[], value: unknown, reference: number): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return reference;
  let nearest = reference;
  for (const option of options) {
    if (Math.abs(option - value) < Math.abs(nearest - value)) nearest = option;
  }
  return nearest;
}

export const isDarkReaderBackground = (background: Background): boolean =>
  background === 'sooty' || background === 'noir';

export function isReaderTextColorCompatible(background: Background, textColor: TextColor): boolean {
  return (
    textColor === 'auto' || textColor.startsWith(isDarkReaderBackground(background) ? 'light-' : 'dark-')
  );
}

/** The first version had other names for the backgrounds. */
const LEGACY_THEMES: Record<string, Background> = {
  paper: 'lotion',
  warm: 'last-straw',
  soft: 'salt',
  cool: 'super-silver',
  elevated: 'noir',
};

const ownKey = <Key extends string>(table: Record<Key, unknown>, key: unknown): key is Key =>
  typeof key === 'string' && Object.hasOwn(table, key);

const oneOf = <Option extends string>(options: readonly Option[], value: unknown, fallback: Option): Option =>
  options.find((option) => option === value) ?? fallback;

/** Makes valid settings from any stored value. */
export function normalizeReaderSettings(stored: unknown = {}): ReaderSettings {
  const raw = isRecord(stored) ? stored : {};
  const defaults = DEFAULT_READER_SETTINGS;
  const background = ownKey(READER_BACKGROUND_OPTIONS, raw.background)
    ? raw.background
    : ownKey(LEGACY_THEMES, raw.theme)
      ? (LEGACY_THEMES[raw.theme] as Background)
      : defaults.background;
  const fontSelection = raw.fontSelection === 'explicit' ? 'explicit' : 'default';
  return {
    fontSize: nearestOption(READER_FONT_SIZE_OPTIONS, raw.fontSize, defaults.fontSize),
    lineHeight: nearestOption(
      READER_LINE_HEIGHT_OPTIONS,
      raw.lineHeight ?? raw.lineHeightRatio,
      defaults.lineHeight,
    ),
    letterSpacing: nearestOption(READER_LETTER_SPACING_OPTIONS, raw.letterSpacing, defaults.letterSpacing),
    pageWidth: oneOf(READER_PAGE_WIDTH_OPTIONS, raw.pageWidth, defaults.pageWidth),
    background,
    textColor:
      ownKey(READER_TEXT_COLOR_OPTIONS, raw.textColor) &&
      isReaderTextColorCompatible(background, raw.textColor)
        ? raw.textColor
        : 'auto',
    paragraphSpacing: 'comfortable',
    alignment: oneOf(READER_ALIGNMENT_OPTIONS, raw.alignment, defaults.alignment),
    fontId:
      fontSelection === 'explicit' && raw.fontId === READER_CUSTOM_FONT_ID
        ? READER_CUSTOM_FONT_ID
        : READER_SYSTEM_FONT_ID,
    fontSelection,
  };
}

type CanvasChoice = Pick<ReaderSettings, 'background' | 'textColor'>;

/** The colours of a page. A text colour that is unreadable on the background is replaced. */
export function readerCanvasColors({ background, textColor }: CanvasChoice) {
  const fitting = isDarkReaderBackground(background) ? 'light-lotion' : 'dark-sooty';
  const chosen =
    textColor !== 'auto' && isReaderTextColorCompatible(background, textColor) ? textColor : fitting;
  return { background: READER_BACKGROUND_OPTIONS[background], ink: READER_TEXT_COLOR_OPTIONS[chosen] };
}

export function readerCanvasSelectionColors(choice: CanvasChoice) {
  const colors = readerCanvasColors(choice);
  const parts = colors.ink.match(/^#(..)(..)(..)$/)?.slice(1) ?? [];
  const [red, green, blue] = parts.map((part) => Number.parseInt(part, 16));
  return { ...colors, selection: `rgba(${red}, ${green}, ${blue}, 0.28)`, selectionInk: colors.ink };
}
