import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { MessagingAttachment, MessagingMessage } from '@/core/contract/records/messaging';
import { isApiError, PathNotAllowedError } from '@/core/operations';
import {
  type AnchorRect,
  ConversationComposerChrome,
  ConversationHeader,
  ConversationKeyboardAvoider,
  ConversationNotice,
  MessageList,
  type MessageListHandle,
} from '@/shell/conversation';
import { Popover, PopoverBackground } from '@/shell/popover';
import { UncertaintyNotice, UnsentTextCard, UnsentTexts } from '@/ui/form';
import { MoreIcon } from '@/ui/primitives/icons';
import { EmptyState, QueryStatus } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import { useClearMissingTranscripts } from '../attachments/VoiceTranscript';
import { MediaMenu } from '../composer/MediaMenu';
import { MessageComposer } from '../composer/MessageComposer';
import { PendingFileList } from '../composer/PendingFileList';
import { RecordingOverlay } from '../composer/RecordingOverlay';
import { ReplyDraftRow } from '../drafts/ReplyDraftRow';
import { useDraftedText } from '../drafts/useDraftedText';
import { useDrafting } from '../drafts/useDrafting';
import { ConversationMenu } from '../menus/ConversationMenu';
import { MessageMenu } from '../menus/MessageMenu';
import { useServerAction } from '../menus/useServerAction';
import { useResolvedProfileAvatarUrl } from '../ResolvedProfileAvatar';
import type { Hit } from '../search/fetchHit';
import { HitContext } from '../search/HitContext';
import { SearchBar } from '../search/SearchBar';
import { useConversationSearch } from '../search/useConversationSearch';
import { TranscriptionDialog } from '../transcription/TranscriptionDialog';
import { useAiHelp } from '../transcription/useAiHelp';
import { deriveMessageImageSequence } from '../viewer/imageSequence';
import { MessageImageViewer } from '../viewer/MessageImageViewer';
import { announcementOfMessage } from './announcementOfMessage';
import { DmBubble, type MessageTarget } from './DmBubble';
import { describeMessage } from './describeMessage';
import { ProfileCard } from './ProfileCard';
import { SentBubble } from './SentBubble';
import { describeMessageError, useComposer } from './useComposer';
import { useConversation } from './useConversation';
import { useReadMark } from './useReadMark';

interface ConversationPageProps {
  userId: string;
  conversationRef: string;
  focused: boolean;
}

/** What is shown above the page. Only one of these at a time. */
type Overlay =
  | { kind: 'conversation' | 'media'; anchor: AnchorRect }
  | { kind: 'message'; target: MessageTarget }
  | { kind: 'profile' }
  | { kind: 'image'; attachment: MessagingAttachment; anchor: AnchorRect }
  | { kind: 'transcription'; attachment: MessagingAttachment };

const OFFLINE = { title: '暂时连不上', hint: '回到应用或网络恢复后会自动重试' };
const MEDIA_MENU_WIDTH = 360;

const cannotBeOpened = (error: unknown) =>
  error instanceof PathNotAllowedError || (isApiError(error) && [403, 404, 410].includes(error.status));

export function ConversationPage({ userId, conversationRef, focused }: ConversationPageProps) {
  const { colors } = useTheme();
  const data = useConversation(userId, conversationRef, focused);
  const { query, conversation, messages, older, loadOlder, refetchAll } = data;
  useClearMissingTranscripts(userId);
  const list = useRef<MessageListHandle>(null);
  const [overlay, setOverlay] = useState<Overlay | null>(null);
  const close = () => setOverlay(null);
  const [hit, setHit] = useState<Hit | null>(null);
  const search = useConversationSearch(conversationRef, setHit);

  const composer = useComposer({
    userId,
    conversationRef,
    conversation,
    newest: data.newest,
    refetchAll,
    onSend() {
      setHit(null);
      list.current?.scrollToNewest();
    },
  });
  const { keepUnread } = useReadMark({
    conversationRef,
    unreadCount: conversation?.unreadCount ?? 0,
    messages: data.newest,
    // While a search result is shown, the user does not see new messages.
    focused: focused && !data.isFetchingNewest && !hit,
  });
  const runAction = useServerAction(refetchAll);
  const ai = useAiHelp(userId);
  const drafted = useDraftedText(composer);
  const { isDrafting, draftReply, draftForward } = useDrafting(drafted.take);
  const latest = messages.at(-1);

  const counterpart = conversation?.kind === 'peer' ? conversation.counterpart : undefined;
  const peerAvatarUrl = useResolvedProfileAvatarUrl({
    profileRef: counterpart?.profileRef,
    url: counterpart?.avatarUrl,
  });
  const openProfile = counterpart && (() => setOverlay({ kind: 'profile' }));
  const { sending } = composer;
  const rows: readonly (MessagingMessage | { id: string; sent: (typeof sending)[number] })[] =
    sending.length > 0 ? [...messages, ...sending.map((sent) => ({ id: sent.draft.key, sent }))] : messages;
  const shown = hit ? hit.messages : messages;
  const pressed = overlay?.kind === 'message' ? overlay.target : null;
  // The message may have been recalled since the user pressed it.
  const target = pressed && {
    ...pressed,
    message: shown.find(({ id }) => id === pressed.message.id) ?? pressed.message,
  };
  const menuAnchor = overlay && ('anchor' in overlay ? overlay.anchor : target?.anchor);
  // Each message is memoized, so the functions that it gets must stay the same between renders.
  const openMessageMenu = (message: MessageTarget) => setOverlay({ kind: 'message', target: message });
  const openImage = (attachment: MessagingAttachment, anchor: AnchorRect) =>
    setOverlay({ kind: 'image', attachment, anchor });
  const renderMessage = (message: MessagingMessage) => (
    <DmBubble
      message={message}
      peerAvatarUrl={peerAvatarUrl}
      selection={message.id === target?.message.id ? (target.attachment?.id ?? null) : undefined}
      isHit={message.id === hit?.focusId}
      onLongPress={openMessageMenu}
      onAvatarPress={openProfile}
      onImagePress={openImage}
    />
  );

  return (
    <View style={{ flex: 1, backgroundColor: colors['bg.canvas'] }}>
      <PopoverBackground anchor={menuAnchor}>
        <ConversationHeader
          back
          title={conversation?.title || '私信'}
          subtitle={!conversation ? '' : counterpart && composer.canReply ? '可私信' : undefined}
          avatarUrl={peerAvatarUrl}
          onTitlePress={openProfile}
          actions={
            conversation && [
              {
                icon: MoreIcon,
                label: '会话菜单',
                onPress: (anchor) => setOverlay({ kind: 'conversation', anchor }),
              },
            ]
          }
        />
        {query.data === undefined ? (
          <QueryStatus
            query={query}
            loading="加载会话"
            offline={OFFLINE}
            failed={(error) => (cannotBeOpened(error) ? { title: '会话打不开', canRetry: true } : OFFLINE)}
          />
        ) : (
          <>
            <ConversationNotice query={query} />
            <ConversationKeyboardAvoider>
              {search.isOpen ? <SearchBar {...search} /> : null}
              <View style={styles.messages}>
                {hit ? (
                  <HitContext
                    conversationRef={conversationRef}
                    hit={hit}
                    focused={focused}
                    renderMessage={renderMessage}
                    onRefetched={(now) => setHit((known) => (known?.cursor === now.cursor ? now : known))}
                    onClose={() => setHit(null)}
                  />
                ) : rows.length === 0 ? (
                  <EmptyState title="还没有消息" />
                ) : (
                  <MessageList
                    ref={list}
                    messages={rows}
                    older={older}
                    onSeen={data.onSeen}
                    onOlder={() => loadOlder().catch(NOTHING)}
                    announcementOf={(message) => ('sent' in message ? null : announcementOfMessage(message))}
                    renderMessage={(message) =>
                      'sent' in message ? (
                        <SentBubble
                          message={message.sent}
                          files={composer.allFiles}
                          onDiscard={composer.undelivered.discard}
                        />
                      ) : (
                        renderMessage(message)
                      )
                    }
                  />
                )}
              </View>
              {/* The search needs the room of the composer. */}
              {search.isOpen ? null : (
                <ConversationComposerChrome>
                  {draftReply && data.hasReplyDrafts && composer.canReply && latest ? (
                    <ReplyDraftRow isDrafting={isDrafting} onDraft={() => draftReply(latest)} />
                  ) : null}
                  {drafted.waiting ? (
                    <UnsentTextCard
                      text={drafted.waiting}
                      progress="AI 草稿"
                      actions={[
                        { label: '放入输入框', onPress: () => drafted.fill(drafted.waiting ?? '') },
                        { label: '移除', onPress: drafted.drop },
                      ]}
                    />
                  ) : null}
                  <UnsentTexts
                    field={composer.undelivered}
                    show={(message) => describeMessage(message, composer.allFiles)}
                    explain={({ error }) => describeMessageError(error)}
                  />
                  <UncertaintyNotice>{composer.notice}</UncertaintyNotice>
                  <PendingFileList
                    items={composer.files}
                    onRetry={composer.retryFile}
                    onRemove={composer.removeFile}
                  />
                  <MessageComposer
                    text={composer.text}
                    onChangeText={composer.changeText}
                    canReply={composer.canReply}
                    whyClosed={composer.whyClosed}
                    sendLabel={composer.sendLabel}
                    sendDisabled={!composer.canSend}
                    onSend={composer.send}
                    media={
                      composer.hasMedia
                        ? {
                            voiceNote: composer.voiceNote,
                            mayRecord: composer.mayRecord,
                            onMenu: (anchor) => setOverlay({ kind: 'media', anchor }),
                          }
                        : undefined
                    }
                  />
                </ConversationComposerChrome>
              )}
            </ConversationKeyboardAvoider>
          </>
        )}
      </PopoverBackground>
      <RecordingOverlay voiceNote={composer.voiceNote} />
      {overlay?.kind === 'conversation' && conversation ? (
        <ConversationMenu
          anchor={overlay.anchor}
          conversation={conversation}
          runAction={runAction}
          onSearch={() => {
            setHit(null);
            search.open();
          }}
          onMarkUnread={keepUnread}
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
          runAction={runAction}
          onChanged={(change) => {
            data.changeMessages(change);
            setHit((known) => known && { ...known, messages: change(known.messages) });
          }}
          onTranscribe={() =>
            target.attachment && setOverlay({ kind: 'transcription', attachment: target.attachment })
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
          items={deriveMessageImageSequence(shown)}
          initialAttachmentId={overlay.attachment.id}
          hasOlder={!hit && older !== 'none'}
          onLoadOlder={hit ? undefined : loadOlder}
          onClose={close}
        />
      ) : null}
      {ai.translation}
      {counterpart ? (
        <ProfileCard visible={overlay?.kind === 'profile'} user={counterpart} onClose={close} />
      ) : null}
    </View>
  );
}

const NOTHING = () => {};

const styles = StyleSheet.create({ messages: { flex: 1 } });
