import { openBrowserAsync } from 'expo-web-browser';
import { useState } from 'react';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';

/** Shows a web page over the app. */
export function OpenInBrowserAction({ url, label = '在浏览器中打开' }: { url: string; label?: string }) {
  const [failed, setFailed] = useState(false);
  const open = () => {
    setFailed(false);
    openBrowserAsync(url).catch(() => setFailed(true));
  };
  return (
    <>
      <ActionButton label={label} onPress={open} />
      {failed ? (
        <Text role="caption" tone="danger" align="center">
          无法打开浏览器，请稍后重试。
        </Text>
      ) : null}
    </>
  );
}
