import type { ReaderBlock } from './block';
import { readerInlineText } from './markup/inline';

const SUPERSCRIPTS = '⁰¹²³⁴⁵⁶⁷⁸⁹';

/** Turns "[^12]", "^12" and "12" into superscript digits. */
export const readerFootnoteSuperscript = (reference: string): string =>
  reference.replace(/[[\]^:]/g, '').replace(/\d/g, (digit) => SUPERSCRIPTS[Number(digit)] ?? digit);

export function readerBlockAccessibilityText(block: ReaderBlock): string {
  switch (block.kind) {
    case 'code':
      return block.text;
    case 'table':
      return block.rows.map((cells) => cells.join('，')).join('；');
    case 'image':
      return `图片：${block.image.alt || '正文图片'}`;
    case 'mermaid':
      return block.diagram.supported
        ? block.diagram.edges.map(({ from, to }) => `${from} 到 ${to}`).join('；')
        : '图表暂不能完整渲染，已保留图表源码';
    case 'divider':
      return '分隔线';
    case 'list-item':
      return `${block.marker ?? '脚注'} ${readerInlineText(block.inline)}`;
    default:
      return readerInlineText(block.inline);
  }
}
