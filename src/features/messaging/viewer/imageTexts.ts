import type { MessageImageSequenceItem } from './imageSequence';

interface Place {
  position: number;
  count: number;
  /** There may be older images that are not loaded. */
  hasOlder: boolean;
}

export const messageImagePageLabel = ({ position, count, hasOlder }: Place): string =>
  `${position + 1} / ${count}${hasOlder ? '+' : ''}`;

export const messageImagePageValueText = ({ position, count, hasOlder }: Place): string =>
  `第 ${position + 1} 张，共已加载 ${count} 张${hasOlder ? '，还有更早的图片未加载' : ''}`;

function timeOf(createdAt: string): string {
  const time = new Date(createdAt);
  if (Number.isNaN(time.getTime())) return '';
  return time.toLocaleTimeString(undefined, { hour: '2-digit', minute: '2-digit' });
}

export function messageImageItemLabel({ mine, authorName, createdAt }: MessageImageSequenceItem): string {
  return ['图片', mine ? '我发送的' : `来自 ${authorName}`, timeOf(createdAt)].filter(Boolean).join('，');
}
