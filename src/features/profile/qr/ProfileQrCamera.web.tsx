import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { plainLink } from '@/core/contract/typedText';
import { Field } from '@/ui/form';
import { Text } from '@/ui/primitives';
import { spacing, useTheme } from '@/ui/theme';
import type { ProfileQrCameraProps } from './ProfileQrCamera';

/** Returns the text of the QR code in an image, or null. */
async function readQrCode(file: File): Promise<string | null> {
  const image = await createImageBitmap(file);
  const context = new OffscreenCanvas(image.width, image.height).getContext('2d');
  context?.drawImage(image, 0, 0);
  const pixels = context?.getImageData(0, 0, image.width, image.height);
  const { default: decode } = await import('jsqr');
  return (pixels && decode(pixels.data, pixels.width, pixels.height)?.data) ?? null;
}

/** In a browser the code is typed, pasted or read from an image file. */
export function ProfileQrCamera({ active, onQrCode }: ProfileQrCameraProps) {
  const { colors } = useTheme();
  const [text, setText] = useState('');
  if (!active) return null;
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
        onChange={async ({ currentTarget: { files } }) => {
          const [file] = files ?? [];
          // The browser may be unable to decode the file.
          if (file) onQrCode((await readQrCode(file).catch(() => null)) ?? '');
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', gap: spacing[3], padding: spacing[3] },
});
