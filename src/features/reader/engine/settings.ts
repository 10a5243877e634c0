import type { components } from '@/ui/primitives/componentTokens';

type Options = (typeof components.reader)['settings'];

/** How text looks in the reader, on this device. */
export interface ReaderSettings {
  fontSize: number;
  /** A multiple of the font size, like the letter spacing. */
  lineHeight: number;
  letterSpacing: number;
  pageWidth: Options['pageWidth']['options'][number];
  background: keyof Options['background']['options'];
  textColor: keyof Options['textColor']['options'];
  paragraphSpacing: Options['paragraphSpacing']['value'];
  alignment: Options['alignment']['options'][number];
  fontId: keyof (typeof components.reader)['font']['options'];
  /** Whether the typeface was chosen by hand. */
  fontSelection: 'default' | 'explicit';
}
