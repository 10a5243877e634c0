import type { ReaderInlineSpan } from '../engine/block';
import { readerInlineText } from '../engine/markup/inline';

const CHINESE = /[\u2e80-\u9fff\uf900-\ufaff]/;

/**
 * Android stretches only spaces. In a Chinese line, that leaves a gap beside each foreign word. And React Native draws the
 * lines under links and through deleted words as if no space had been stretched.
 */
export const canJustify = (inline: readonly ReaderInlineSpan[]): boolean =>
  !CHINESE.test(readerInlineText(inline)) &&
  inline.every(({ style }) => style !== 'link' && style !== 'strike');
