import type { TextProps } from 'react-native';

/** Props for a text that is rendered once. They report the indices where its lines start. */
export const lineStartsProps = (onLines: (starts: number[]) => void): TextProps => ({
  onTextLayout({ nativeEvent: { lines } }) {
    let start = 0;
    onLines(
      lines.map(({ text }) => {
        start += text.length;
        return start - text.length;
      }),
    );
  },
});
