import type { ChatAttachment } from '@/core/contract/records/assistant';

const STATUS_LABELS: Partial<Record<string, string>> = {
  awaiting_upload: '等待上传',
  uploaded: '已上传',
  processing: '处理中',
  awaiting_user_confirmation: '待确认',
  ready: '就绪',
  failed: '失败',
  deleting: '删除中',
};

/** The status and the size, shown below the name. */
export function describeAttachment({ status, sizeBytes }: ChatAttachment): string {
  const size = Math.max(1, Math.round(sizeBytes / 1024));
  return `${STATUS_LABELS[status] ?? status} · ${size} KB`;
}

export const canBeDeleted = ({ status }: ChatAttachment): boolean =>
  status !== 'deleting' && status !== 'deleted';

/** The offer that the user can accept or decline. */
export const openQuote = ({ status, ocrQuote }: ChatAttachment): ChatAttachment['ocrQuote'] =>
  status === 'awaiting_user_confirmation' ? ocrQuote : null;
