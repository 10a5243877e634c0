import { useRef, useState } from 'react';
import { View } from 'react-native';
import type { MessagingAttachment, MessagingMessage } from '@/core/contract/records/messaging';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { Note } from '@/ui/form';
import { useIsMounted } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { BottomSheet } from '@/ui/sheets/BottomSheet';
import { LoadingState } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { describeWorkError } from './describeWorkError';
import { transcribe } from './transcribe';
import { transcriptionOutcome } from './transcriptionRules';
import { translate } from './translate';

/** Transcribes and translates messages for credits. Problems are not shown after the page was closed. */
export function useAiHelp(userId: string) {
  const isMounted = useIsMounted();
  const showProblem = (problem: string) => {
    if (isMounted()) showToast(problem);
  };
  /** Null while the server is translating. */
  const [translation, setTranslation] = useState<string | null>(null);
  const [isShown, setIsShown] = useState(false);
  /** The message whose translation the sheet shows. The user may have closed the sheet and opened it for another one. */
  const shownMessage = useRef<MessagingMessage>(null);

  return {
    /** The text of a voice message, if it was transcribed. */
    transcriptOf(attachment: MessagingAttachment | undefined): string | undefined {
      if (attachment?.kind !== 'audio') return undefined;
      const { queryKey } = userQuery(userId, 'getLatestMessagingAudioTranscription', {
        attachmentId: attachment.id,
      });
      const known = services().queryClient.getQueryData(queryKey);
      const outcome = known && transcriptionOutcome(known);
      return outcome?.kind === 'text' ? outcome.text : undefined;
    },
    transcribe: ({ id }: MessagingAttachment) => transcribe(userId, id, showProblem),
    async translate(message: MessagingMessage) {
      shownMessage.current = message;
      const isLatest = () => shownMessage.current === message;
      setTranslation(null);
      setIsShown(true);
      try {
        const text = await translate(message);
        if (!isLatest()) return;
        setTranslation(text);
        // The translation was paid, so show it even if the user has closed the sheet meanwhile.
        setIsShown(true);
      } catch (error) {
        if (isLatest()) setIsShown(false);
        showProblem(describeWorkError(error, '翻译', '翻译结果不确定，可稍后重新查询'));
      }
    },
    translation: (
      <BottomSheet visible={isShown} title="AI 处理结果" onClose={() => setIsShown(false)}>
        <View style={{ padding: spacing.pageMargin, gap: spacing[3] }}>
          {translation === null ? (
            <LoadingState label="翻译中" rows={2} />
          ) : (
            <Text selectable>{translation}</Text>
          )}
          <Note>翻译会消耗积分，结算以钱包为准</Note>
        </View>
      </BottomSheet>
    ),
  };
}
