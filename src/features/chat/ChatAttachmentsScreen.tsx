import { screenHref } from '@/core/navigation/screenHref';
import { AiScreen } from '@/shell/AiScreen';
import { goBack } from '@/shell/goBack';
import { Page } from '@/shell/Page';
import { Attachments } from './attachments/Attachments';

export const ChatAttachmentsScreen = ({ conversationId }: { conversationId: string }) => (
  <AiScreen title="附件" reason="登录后查看附件">
    <Page
      title="附件"
      subtitle="每条消息最多 4 个"
      onBack={() => goBack(screenHref('CHAT_CONVERSATION', { conversationId }))}
    >
      <Attachments key={conversationId} conversationId={conversationId} />
    </Page>
  </AiScreen>
);
