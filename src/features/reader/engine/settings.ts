import type { components } from '@/ui/primitives/componentTokens';

type Options = (typeof components.reader)['settings'];

/** How text looks in the reader, on this device. */
export interface ReaderSettings {
  fontSize: number;
  /** Line height and letter spacing are multiples of the font size. */
  lineHeight: number;
  letterSpacing: number;
  pageWidth: Options['pageWidth']['options'][number];
  background: keyof Options['background']['options'];
  textColor: keyof Options['textColor']['options'];
  paragraphSpacing: Options['paragraphSpacing']['value'];
  alignment: Options['alignment']['options'][number];
  fontId: keyof (typeof components.reader)['font']['options'];
  /** Whether the user has chosen the font. */
  fontSelection: 'default' | 'explicit';
}
