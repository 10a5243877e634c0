import { useState } from 'react';
import { Failure } from '@/ui/form';
import { ActionButton } from '@/ui/state';
import { showWebPage } from './showWebPage';

/** Opens a web page over the app. */
export function OpenInBrowserAction({ url, label = '在浏览器中打开' }: { url: string; label?: string }) {
  const [failed, setFailed] = useState(false);
  const open = () => {
    setFailed(false);
    showWebPage(url).catch(() => setFailed(true));
  };
  return (
    <>
      <ActionButton label={label} onPress={open} />
      <Failure centred>{failed ? '无法打开浏览器，请稍后重试。' : null}</Failure>
    </>
  );
}
