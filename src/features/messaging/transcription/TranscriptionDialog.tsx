import type { MessagingAttachment } from '@/core/contract/records/messaging';
import { useUserQuery } from '@/core/serverQueries';
import { ConfirmDialog } from '@/ui/sheets/ConfirmDialog';
import { transcriptionConfirmBody } from './transcriptionRules';

interface TranscriptionDialogProps {
  attachment: MessagingAttachment;
  onConfirm: () => void;
  onCancel: () => void;
}

/** Shows the maximum cost of a transcription before the user agrees to it. */
export function TranscriptionDialog({ attachment, onConfirm, onCancel }: TranscriptionDialogProps) {
  const { data, isFetching } = useUserQuery('getMessagingAudioTranscriptionEstimate', {
    params: { attachmentId: attachment.id },
    staleTime: 0,
    gcTime: 0,
  });
  return (
    <ConfirmDialog
      visible
      title="转成文字"
      body={
        isFetching
          ? '正在读取本次转写的费用上限与当前余额…'
          : transcriptionConfirmBody(attachment, data ?? null)
      }
      confirmLabel={isFetching ? '正在读取费用' : '同意并转写'}
      confirmDisabled={isFetching}
      onConfirm={onConfirm}
      onCancel={onCancel}
    />
  );
}
