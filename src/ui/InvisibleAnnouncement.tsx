import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { Text } from './primitives';

/** Long enough for the announcement. If the text stayed, a screen reader would find it on the page. */
const ANNOUNCEMENT_MS = 2000;

interface InvisibleAnnouncementProps {
  /** Empty while there is nothing to announce. */
  words: string;
  /** Has to clear `words`. */
  onEnd: () => void;
}

/** For something that users see, but that changes no text. Has to be mounted before its words are set. */
export function InvisibleAnnouncement({ words, onEnd }: InvisibleAnnouncementProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only new words start the time again
  useEffect(() => {
    if (!words) return;
    const timer = setTimeout(onEnd, ANNOUNCEMENT_MS);
    return () => clearTimeout(timer);
  }, [words]);
  return (
    <Text accessibilityLiveRegion="polite" numberOfLines={1} style={styles.invisible}>
      {words}
    </Text>
  );
}

const styles = StyleSheet.create({
  invisible: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', color: 'transparent' },
});
