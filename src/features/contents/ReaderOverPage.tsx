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

/**
 * Whether the text of a page is open in the reader. `linked` are the words that a link names: the reader opens there
 * once.
 */
export function useReaderState(linked?: string) {
  const [reading, setReading] = useState(linked ? { opensAtWords: linked } : null);
  return {
    isOpen: reading !== null,
    opensAtWords: reading?.opensAtWords,
    open: () => setReading({ opensAtWords: '' }),
    close: () => setReading(null),
  };
}

/** Opens the text of a page in the reader, above the page. The page stays mounted, and so keeps its scroll position. */
export function ReaderOverPage({ reader, onClose, children }: ReaderOverPageProps) {
  const isOpen = Boolean(reader);
  useInlineReaderBack(isOpen, onClose);
  return (
    <View style={styles.fill}>
      <View
        collapsable={false}
        aria-hidden={isOpen}
        importantForAccessibility={isOpen ? 'no-hide-descendants' : 'auto'}
        style={[styles.fill, isOpen && HIDDEN]}
      >
        {children}
      </View>
      {isOpen ? <View style={StyleSheet.absoluteFill}>{reader}</View> : null}
      <DoubleTapGuard key={isOpen ? 'reader' : 'page'} isReturn={!isOpen} />
    </View>
  );
}

/** Keeps the keyboard focus out of the page too. Works only in browsers. */
const HIDDEN = { visibility: 'hidden' } as ViewStyle;

const styles = StyleSheet.create({ fill: { flex: 1 } });
