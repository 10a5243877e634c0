import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { plainLink } from '@/core/contract/typedText';
import { Field } from '@/ui/form';
import { Text } from '@/ui/primitives';
import { spacing, useTheme } from '@/ui/theme';
import type { ProfileQrCameraProps } from './ProfileQrCamera';

async function readPixels(file: File): Promise<ImageData | undefined> {
  const image = await createImageBitmap(file);
  const context = new OffscreenCanvas(image.width, image.height).getContext('2d');
  context?.drawImage(image, 0, 0);
  return context?.getImageData(0, 0, image.width, image.height);
}

const loadDecoder = () =>
  import('jsqr').then(
    (library) => library.default,
    () => null,
  );

/** In a browser the code is typed, pasted or read from an image file. */
export function ProfileQrCamera({ active, onQrCode, onFailure }: ProfileQrCameraProps) {
  const { colors } = useTheme();
  const [text, setText] = useState('');
  if (!active) return null;

  async function readCode(file: File) {
    // Not every file is an image that the browser can open.
    const pixels = await readPixels(file).catch(() => undefined);
    const decode = await loadDecoder();
    if (decode) onQrCode((pixels && decode(pixels.data, pixels.width, pixels.height)?.data) ?? '');
    // The server has a newer version of the app, without the files of this one.
    else onFailure(navigator.onLine ? '无法识别图片，请刷新页面' : '网络不可用，请联网后重试');
  }

  return (
    <View style={styles.page}>
      <Field
        label="二维码内容"
        value={text}
        onChangeText={setText}
        onSubmit={() => plainLink(text) && onQrCode(plainLink(text))}
      />
      <Text role="caption" tone="secondary">
        浏览器中不能使用相机。请粘贴二维码内容，或选择一张二维码图片。
      </Text>
      <input
        type="file"
        accept="image/*"
        aria-label="二维码图片"
        style={{ color: colors['text.primary'], maxWidth: '100%' }}
        onChange={({ currentTarget: { files } }) => {
          const [file] = files ?? [];
          if (file) readCode(file);
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', gap: spacing[3], padding: spacing[3] },
});
