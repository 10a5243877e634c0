import {
  READER_ALIGNMENT_OPTIONS,
  READER_BACKGROUND_OPTIONS,
  READER_CUSTOM_FONT_ID,
  READER_FONT_SIZE_OPTIONS,
  READER_LETTER_SPACING_OPTIONS,
  READER_LINE_HEIGHT_OPTIONS,
  READER_PAGE_WIDTH_OPTIONS,
  READER_SYSTEM_FONT_ID,
  READER_TEXT_COLOR_OPTIONS,
} from '../engine/readerSettings';
import type { ReaderSettings } from '../engine/settings';

/** An option of a setting. Values are compared with their type: 2 is not "2". */
export interface ReaderChoice<Value extends string | number = string | number> {
  value: Value;
  label: string;
}

const BACKGROUND_LABELS: Record<ReaderSettings['background'], string> = {
  lotion: '暖白',
  'last-straw': '稻草',
  salt: '纯白',
  'super-silver': '银灰',
  'peek-a-blue': '浅蓝',
  'dust-of-the-moon': '月灰',
  'white-truffle': '松露',
  sooty: '烟灰',
  noir: '夜色',
};

const TEXT_COLOR_LABELS: Record<ReaderSettings['textColor'], string> = {
  auto: '自动',
  'light-lotion': '暖白',
  'light-salt': '盐白',
  'light-silver': '银白',
  'light-moon': '月白',
  'dark-sooty': '烟灰',
  'dark-noir': '夜色',
  'dark-soft': '柔黑',
};

const PAGE_WIDTH_LABELS: Record<ReaderSettings['pageWidth'], string> = {
  narrow: '窄',
  medium: '中',
  wide: '宽',
};

const choices = <Value extends string | number>(
  values: readonly Value[],
  label: (value: Value) => string,
): ReaderChoice<Value>[] => values.map((value) => ({ value, label: label(value) }));

const idsOf = <Id extends string>(table: Record<Id, unknown>) => Object.keys(table) as Id[];

/** The options of all reader settings, in the order of the settings panel. */
export const READER_CHOICES = {
  background: choices(idsOf(READER_BACKGROUND_OPTIONS), (id) => BACKGROUND_LABELS[id]),
  textColor: choices(idsOf(READER_TEXT_COLOR_OPTIONS), (id) => TEXT_COLOR_LABELS[id]),
  fontSize: choices(READER_FONT_SIZE_OPTIONS, String),
  pageWidth: choices(READER_PAGE_WIDTH_OPTIONS, (id) => PAGE_WIDTH_LABELS[id]),
  lineHeight: choices(READER_LINE_HEIGHT_OPTIONS, String),
  letterSpacing: choices(READER_LETTER_SPACING_OPTIONS, (value) => (value === 0 ? '标准' : `${value} em`)),
  alignment: choices(READER_ALIGNMENT_OPTIONS, (id) => (id === 'justify' ? '两端' : '左对齐')),
  fontId: choices<ReaderSettings['fontId']>([READER_SYSTEM_FONT_ID, READER_CUSTOM_FONT_ID], (id) =>
    id === READER_SYSTEM_FONT_ID ? '系统字体' : '仓耳与墨 W02',
  ),
};

export const choiceLabel = <Value extends string | number>(
  offered: readonly ReaderChoice<Value>[],
  value: Value,
): string => offered.find((choice) => choice.value === value)?.label ?? String(value);
