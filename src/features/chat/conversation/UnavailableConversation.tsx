import { isNotFound } from '@/core/operations';
import { UndeliveredText } from '@/ui/form';
import { QueryStatus } from '@/ui/state';
import type { ServerQuery } from '@/ui/state/serverQuery';
import type { useAskAssistant } from './useAskAssistant';

interface UnavailableConversationProps {
  query: ServerQuery;
  asking: Pick<ReturnType<typeof useAskAssistant>, 'text' | 'changeText' | 'undelivered'>;
}

/** In place of a conversation that is loading or cannot be opened. If it was deleted, its unsent texts can be copied. */
export function UnavailableConversation({ query, asking }: UnavailableConversationProps) {
  const { text, changeText, undelivered } = asking;
  return (
    <>
      <QueryStatus
        query={{ ...query, data: undefined }}
        loading="加载会话"
        failed={(error) => ({
          title: '会话打不开',
          ...(isNotFound(error) && { hint: '这个会话已不存在' }),
        })}
      />
      {isNotFound(query.error) ? (
        <>
          {undelivered.sent.map(({ draft }) => (
            <UndeliveredText
              key={draft.key}
              text={draft.text}
              onRemove={() => undelivered.discard(draft.key)}
            />
          ))}
          <UndeliveredText text={text} onRemove={() => changeText('')} />
        </>
      ) : null}
    </>
  );
}
