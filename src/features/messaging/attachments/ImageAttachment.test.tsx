import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import type { MessagingAttachment } from '@/core/contract/records/messaging';
import { ImageAttachment } from './ImageAttachment';

jest.mock('./useAttachmentFile', () => ({
  useAttachmentFile: () => ({ file: { url: 'file:///a.jpg', size: null }, hasFailed: false, retry() {} }),
}));

test('a frame keeps its size, although Android reports another image size for each frame', async () => {
  const attachment = { id: 'a', kind: 'image' } as MessagingAttachment;
  render(<ImageAttachment attachment={attachment} mine={false} selected={false} />);
  const frame = () => {
    const { width, height } = StyleSheet.flatten(
      screen.getByTestId('message-image-thumbnail-tile').props.style,
    );
    return { width, height };
  };
  // The decoded sizes of an image of 831 × 516, for frames of 122 and 121 points.
  const decoded = [
    { width: 292, height: 181 },
    { width: 290, height: 180 },
  ];
  const frames = [];
  for (const source of [...decoded, ...decoded]) {
    await act(() =>
      fireEvent(screen.getByTestId('message-image-thumbnail'), 'load', { nativeEvent: { source } }),
    );
    frames.push(frame());
  }
  expect(frames).toEqual(Array(4).fill({ width: 196, height: 121 }));
});
