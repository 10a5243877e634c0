import { StyleSheet, View } from 'react-native';
import { pushScreen } from '@/shell/openScreen';
import { TextLink } from '@/ui/form';
import { minHitTarget, spacing } from '@/ui/theme';

/** Links below the sign-in button, for users who cannot sign in yet. */
export const AccountLinks = () => (
  <View style={styles.row}>
    <View style={styles.link}>
      <TextLink role="caption" label="注册" onPress={() => pushScreen('AUTH_REGISTER')} />
    </View>
    <View style={styles.link}>
      <TextLink role="caption" label="忘记密码" onPress={() => pushScreen('AUTH_FORGOT_PASSWORD')} />
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', gap: spacing[4] },
  // A short label alone would be too narrow to tap.
  link: { minWidth: minHitTarget },
});
