import type { ReactNode } from 'react';
import { ScrollView, type ViewProps } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { androidKeyboardBehavior } from '@/shell/keyboardAvoidance';
import { Page } from '@/shell/Page';
import { useTheme } from '@/ui/theme';

interface MeScreenProps extends ViewProps {
  title: string;
  /** For screens with text fields: the body ends where the keyboard begins. */
  keyboardAvoiding?: boolean;
  children: ReactNode;
}

/** The page of settings, of signing in and of other forms: a header that stays and a body that scrolls. */
export function MeScreen({ title, keyboardAvoiding = false, children, ...rest }: MeScreenProps) {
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
  return (
    <Page {...rest} title={title}>
      {keyboardAvoiding ? (
        <KeyboardAvoidingView behavior={androidKeyboardBehavior} style={{ flex: 1 }}>
          {body}
        </KeyboardAvoidingView>
      ) : (
        body
      )}
    </Page>
  );
}
