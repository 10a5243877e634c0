import type { MessagingMessage } from '@/core/contract/records/messaging';
import { Popover } from '@/shell/popover';
import { useAction } from '@/ui/form/useAction';
import { describeWriteError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';
import { MediaMenu } from '../composer/MediaMenu';
import type { Drafting } from '../drafts/useDrafting';
import { ConversationMenu } from '../menus/ConversationMenu';
import { MessageMenu } from '../menus/MessageMenu';
import { TranscriptionDialog } from '../transcription/TranscriptionDialog';
import { useAiHelp } from '../transcription/useAiHelp';
import { deriveMessageImageSequence } from '../viewer/imageSequence';
import { MessageImageViewer } from '../viewer/MessageImageViewer';
import type { MessageChange } from './messageChange';
import { ProfileCard } from './ProfileCard';
import type { Composer } from './useComposer';
import type { OpenConversation } from './useConversation';
import type { ConversationOverlay } from './useConversationOverlay';

const MEDIA_MENU_WIDTH = 360;

interface ConversationOverlaysProps extends ConversationOverlay {
  userId: string;
  conversationRef: string;
  data: OpenConversation;
  composer: Composer;
  drafting: Drafting;
  /** The messages of an opened search result, which are shown in place of the conversation. */
  hitMessages: readonly MessagingMessage[] | undefined;
  onSearch: () => void;
  onMarkUnread: () => void;
  /** Called after an action on a message. */
  onChanged: (change: MessageChange) => void;
}

/** The menus, dialogs and viewers of a conversation. */
export function ConversationOverlays({
  overlay,
  target,
  open,
  close,
  userId,
  conversationRef,
  data: { conversation, messages, older, loadOlder, refetchAll },
  composer,
  drafting: { draftForward },
  hitMessages,
  onSearch,
  onMarkUnread,
  onChanged,
}: ConversationOverlaysProps) {
  const { pending, run } = useAction({
    onError: (error) =>
      showToast(describeWriteError(error, '操作失败，请重试', '操作结果不确定，请以当前显示为准')),
    refetch: refetchAll,
  });
  const ai = useAiHelp(userId);
  const counterpart = conversation?.kind === 'peer' ? conversation.counterpart : undefined;
  return (
    <>
      {overlay?.kind === 'conversation' && conversation ? (
        <ConversationMenu
          anchor={overlay.anchor}
          conversation={conversation}
          isRunning={pending}
          runAction={run}
          onSearch={onSearch}
          onMarkUnread={onMarkUnread}
          onClose={close}
        />
      ) : null}
      {overlay?.kind === 'media' ? (
        <Popover
          anchor={overlay.anchor}
          label="附件菜单"
          width={MEDIA_MENU_WIDTH}
          align="center"
          onDismiss={close}
        >
          <MediaMenu conversationRef={conversationRef} onClose={close} onFiles={composer.addFiles} />
        </Popover>
      ) : null}
      {target ? (
        <MessageMenu
          target={target}
          transcript={ai.transcriptOf(target.attachment)}
          isRunning={pending}
          runAction={run}
          onChanged={onChanged}
          onTranscribe={() =>
            target.attachment && open({ kind: 'transcription', attachment: target.attachment })
          }
          onTranslate={() => ai.translate(target.message)}
          onDraftForward={draftForward && composer.canReply ? () => draftForward(target.message) : undefined}
          onClose={close}
        />
      ) : null}
      {overlay?.kind === 'transcription' ? (
        <TranscriptionDialog
          attachment={overlay.attachment}
          onConfirm={() => {
            close();
            ai.transcribe(overlay.attachment);
          }}
          onCancel={close}
        />
      ) : null}
      {overlay?.kind === 'image' ? (
        <MessageImageViewer
          items={deriveMessageImageSequence(hitMessages ?? messages)}
          initialAttachmentId={overlay.attachment.id}
          hasOlder={!hitMessages && older !== 'none'}
          onLoadOlder={hitMessages ? undefined : loadOlder}
          onClose={close}
        />
      ) : null}
      {ai.translation}
      {counterpart ? (
        <ProfileCard visible={overlay?.kind === 'profile'} user={counterpart} onClose={close} />
      ) : null}
    </>
  );
}
