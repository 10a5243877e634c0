import type { ReactNode } from 'react';
import { ScrollView, View, type ViewProps } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { androidKeyboardBehavior } from '@/shell/keyboardAvoidance';
import { useTheme } from '@/ui/theme';
import { MeScreenHeader } from './MeScreenHeader';

interface MeScreenProps extends ViewProps {
  title: string;
  /** For screens with text fields: the body ends where the keyboard begins. */
  keyboardAvoiding?: boolean;
  children: ReactNode;
}

/** The page of settings, of signing in and of other forms: a header that stays and a body that scrolls. */
export function MeScreen({ title, keyboardAvoiding = false, children, style, ...rest }: MeScreenProps) {
  const { colors, spacing } = useTheme();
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
    <View {...rest} style={[{ flex: 1, backgroundColor: colors['bg.canvas'] }, style]}>
      <MeScreenHeader title={title} />
      {keyboardAvoiding ? (
        <KeyboardAvoidingView behavior={androidKeyboardBehavior} style={{ flex: 1 }}>
          {body}
        </KeyboardAvoidingView>
      ) : (
        body
      )}
    </View>
  );
}
