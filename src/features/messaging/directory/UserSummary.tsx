import { StyleSheet, View } from 'react-native';
import type { MessagingPublicProfile } from '@/core/contract/records/messaging';
import { shownName } from '@/features/profile/shownName';
import { ProfileAvatar } from '@/ui/ProfileAvatar';
import { Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

/** Where the text of a row starts: next to an avatar of the default size. */
export const USER_TEXT_START = 44 + spacing[3];

export function UserSummary({ profile, size }: { profile: MessagingPublicProfile; size?: number }) {
  const { avatar, displayNickname, uniqueId } = profile;
  return (
    <View style={styles.row}>
      <ProfileAvatar url={avatar.url} name={displayNickname} size={size} />
      <View style={styles.texts}>
        <Text role="headline" numberOfLines={1}>
          {shownName(profile)}
        </Text>
        <Text role="caption" tone="secondary" numberOfLines={1}>
          @{uniqueId}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing[3] },
  texts: { flex: 1, minWidth: 0 },
});
