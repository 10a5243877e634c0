import { type ReactNode, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useInlineReaderBack } from '@/features/reader/shell/useInlineReaderBack';
import { DoubleTapGuard } from '@/ui/press/DoubleTapGuard';

interface ReaderOverPageProps {
  /** The open reader, if there is one. */
  reader: ReactNode;
  onClose: () => void;
  children: ReactNode;
}

/** Whether the text of a page is read. A link may name words to open it at: they lead there once. */
export function useReadingOver(linked?: string) {
  const [reading, setReading] = useState(linked ? { words: linked } : null);
  return {
    isOpen: reading !== null,
    words: reading?.words,
    open: () => setReading({ words: '' }),
    close: () => setReading(null),
  };
}

/** A page over which its text opens in the reader. It waits below, and is found again where it was left. */
export function ReaderOverPage({ reader, onClose, children }: ReaderOverPageProps) {
  const isOpen = Boolean(reader);
  useInlineReaderBack(isOpen, onClose);
  return (
    <View style={styles.fill}>
      <View
        aria-hidden={isOpen}
        importantForAccessibility={isOpen ? 'no-hide-descendants' : 'auto'}
        style={[styles.fill, isOpen && OUT_OF_REACH]}
      >
        {children}
      </View>
      {isOpen ? <View style={StyleSheet.absoluteFill}>{reader}</View> : null}
      <DoubleTapGuard key={isOpen ? 'reader' : 'page'} />
    </View>
  );
}

/** Keeps a keyboard out too. Only browsers know it. */
const OUT_OF_REACH = { visibility: 'hidden' } as ViewStyle;

const styles = StyleSheet.create({ fill: { flex: 1 } });
