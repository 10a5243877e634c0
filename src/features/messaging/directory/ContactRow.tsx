import type { MessagingContact } from '@/core/contract/records/messaging';
import { Pressable44, Surface } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { openConversation } from './openConversation';
import { Person } from './Person';

export function ContactRow({ contact: { conversationRef, profile } }: { contact: MessagingContact }) {
  return (
    <Pressable44
      accessibilityLabel={`打开与 ${profile.displayNickname} 的私信`}
      onPress={() => openConversation(conversationRef)}
    >
      <Surface
        hairline="bottom"
        style={{ paddingHorizontal: spacing.pageMargin, paddingVertical: spacing[2] }}
      >
        <Person profile={profile} />
      </Surface>
    </Pressable44>
  );
}
