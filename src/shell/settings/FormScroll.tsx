import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { androidKeyboardBehavior } from '@/shell/keyboardAvoidance';
import { useTheme } from '@/ui/theme';

interface FormScrollProps {
  /** For text fields: it ends where the keyboard begins. */
  keyboardAvoiding?: boolean;
  children: ReactNode;
}

/** The part of a form's page that scrolls. */
export function FormScroll({ keyboardAvoiding = false, children }: FormScrollProps) {
  const { spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const body = (
    <ScrollView
      // A press on a button counts although the keyboard is open.
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{
        paddingTop: spacing[3],
        paddingBottom: bottom + spacing[6],
        gap: spacing[4],
      }}
    >
      {children}
    </ScrollView>
  );
  if (!keyboardAvoiding) return body;
  return (
    <KeyboardAvoidingView behavior={androidKeyboardBehavior} style={{ flex: 1 }}>
      {body}
    </KeyboardAvoidingView>
  );
}
