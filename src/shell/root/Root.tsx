import { App } from 'expo-router/build/qualified-entry';
import { memo, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { FeedPlaceholder } from '@/features/videos/feed/start/FeedPlaceholder';
import { openingStore } from '@/features/videos/feed/start/startVideo';
import { hideSplash } from './splash';

/** The router begins anew whenever it is drawn again from above. */
const Screens = memo(function Screens() {
  return <App />;
});

/**
 * The router and its screens take much longer to be put together than the one picture that a viewer waits for. They
 * follow once it is on the screen, and come over it.
 */
export function Root() {
  const { isAwaited, posterUri } = useStore(openingStore);
  const [isPictureSeen, setIsPictureSeen] = useState(false);
  useEffect(() => {
    if (!posterUri) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const frame = requestAnimationFrame(() => {
      timer = setTimeout(() => {
        hideSplash();
        setIsPictureSeen(true);
      });
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [posterUri]);
  return (
    <>
      {posterUri && <FeedPlaceholder posterUri={posterUri} />}
      {(isPictureSeen || !(isAwaited || posterUri)) && <Screens />}
    </>
  );
}
