import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { KeyboardAvoider } from '@/shell/KeyboardAvoider';
import { useBottomInset } from '@/ui/hooks';
import { useTheme } from '@/ui/theme';

export interface PageScrollProps {
  /** For screens with text fields: the body ends where the keyboard begins. */
  keyboardAvoiding?: boolean;
  children: ReactNode;
}

/** The scrolling body below the header of a page. */
export function PageScroll({ keyboardAvoiding = false, children }: PageScrollProps) {
  const { spacing } = useTheme();
  const inset = useBottomInset();
  const body = (
    <ScrollView
      // A press on a button counts even while the keyboard is open.
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{
        paddingTop: spacing[3],
        paddingBottom: inset + spacing[6],
        gap: spacing[4],
      }}
    >
      {children}
    </ScrollView>
  );
  if (!keyboardAvoiding) return body;
  return <KeyboardAvoider>{body}</KeyboardAvoider>;
}
