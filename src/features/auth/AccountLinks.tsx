import { StyleSheet, View } from 'react-native';
import { pushScreen } from '@/shell/openScreen';
import { TextLink } from '@/ui/form';
import { minHitTarget, spacing } from '@/ui/theme';
import { ForgotPasswordLink } from './ForgotPasswordLink';

/** Links below the sign-in button, for users who cannot sign in yet. */
export const AccountLinks = ({ email }: { email?: string }) => (
  <View style={styles.row}>
    <View style={styles.link}>
      <TextLink role="caption" label="注册" onPress={() => pushScreen('AUTH_REGISTER')} />
    </View>
    <View style={styles.link}>
      <ForgotPasswordLink email={email} />
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', gap: spacing[4] },
  // A short label alone would be too narrow to tap.
  link: { minWidth: minHitTarget },
});
