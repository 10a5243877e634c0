import { useRef } from 'react';
import { ScrollView } from 'react-native';
import { encodePageRef, type PageRef } from '@/core/content/pageRef';
import { screenRoute } from '@/core/navigation';
import { getCurrentUserId } from '@/core/services';
import { MessageBubble } from '@/features/chat/bubbles/MessageBubble';
import { MessageList, type MessageListHandle } from '@/shell/conversation';
import { SheetPage } from '@/shell/SheetPage';
import { requestLogin } from '@/shell/session/requestLogin';
import { useIsVisible } from '@/ui/hooks';
import { spacing } from '@/ui/theme';
import { askAboutPage } from './askAboutPage';
import { announcementOf, isComplete, PageAnswer, PageReply } from './PageReply';
import { restorePageQuestion } from './pageQuestions';
import { QuestionField } from './QuestionField';
import { refetchPageChat } from './refetchPageChat';
import { Suggestions } from './Suggestions';
import { type PageChatRow, usePageChat } from './usePageChat';

export const PAGE_CHAT_SHEET = { title: '问 AI', share: 0.6 };

const SUGGESTIONS = { id: 'suggestions', kind: 'suggestions' } as const;

export function PageChat({ page }: { page: PageRef }) {
  const chat = usePageChat(page);
  const { userId, assistant } = chat;
  const list = useRef<MessageListHandle>(null);

  const isVisible = useIsVisible();
  const signIn = () =>
    requestLogin('登录后向助理提问', {
      pathname: screenRoute('PAGE_CHAT'),
      params: { pageRef: encodePageRef(page) },
    });

  async function ask(question: string) {
    if (userId === null) {
      restorePageQuestion(page, question);
      signIn();
    }
    if (!userId || chat.isBusy) return;
    list.current?.scrollToNewest();
    await askAboutPage(userId, page, question);
    // The session has expired. The question is in the field again after the next sign-in.
    if (getCurrentUserId() === null && isVisible()) signIn();
  }

  function renderRow(row: PageChatRow | typeof SUGGESTIONS) {
    if (row.kind === 'suggestions') return <Suggestions page={page} isSignedIn={!!userId} onAsk={ask} />;
    if (row.kind === 'reply')
      return <PageReply turn={row.turn} historyText={row.historyText} isFetching={chat.isFetching} />;
    if (row.role === 'user') return <MessageBubble role="user" text={row.text} />;
    return <PageAnswer text={row.text} />;
  }

  const isNew = !chat.hasAsked && chat.rows.length === 0 && !chat.isFetching && !chat.hasFailed;
  return (
    <SheetPage
      {...PAGE_CHAT_SHEET}
      note={assistant ? `当前助理：${assistant}` : undefined}
      footer={
        <QuestionField
          page={page}
          hidesUndelivered={chat.isLoading}
          disabled={userId === undefined || chat.isBusy}
          onAsk={ask}
        />
      }
    >
      {isNew ? (
        // Starts at the top, even when large text needs more room than the sheet has.
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{ paddingVertical: spacing[2] }}
        >
          {renderRow(SUGGESTIONS)}
        </ScrollView>
      ) : (
        <MessageList
          ref={list}
          messages={chat.hasAsked ? chat.rows : [...chat.rows, SUGGESTIONS]}
          older={chat.hasFailed ? 'failed' : 'none'}
          onOlder={() => userId && refetchPageChat(userId)}
          isGrowing={chat.isBusy}
          isComplete={(row) => row.kind === 'suggestions' || isComplete(row)}
          announcementOf={(row) => (row.kind === 'suggestions' ? null : announcementOf(row))}
          renderMessage={renderRow}
        />
      )}
    </SheetPage>
  );
}
