import type { NoteKind, NoteSourceType } from '@/core/contract/records/notes';

interface Choice<Value> {
  key: Value | 'all';
  label: string;
}

export const NOTE_KIND_FILTERS: Choice<NoteKind>[] = [
  { key: 'all', label: '全部' },
  { key: 'highlight', label: '划线' },
  { key: 'comment', label: '评论' },
  { key: 'ai_excerpt', label: '自动摘录' },
  { key: 'message', label: '消息' },
  { key: 'manual_note', label: '手记' },
];

export const NOTE_SOURCE_FILTERS: Choice<NoteSourceType>[] = [
  { key: 'all', label: '全部来源' },
  { key: 'page', label: '页面' },
  { key: 'comment', label: '评论' },
  { key: 'chat_message', label: '聊天' },
  { key: 'dm_message', label: '私信' },
  { key: 'inbox_message', label: '通知' },
  { key: 'manual', label: '手动' },
];

export interface NotesFilter {
  kind: NoteKind | 'all';
  source: NoteSourceType | 'all';
  /** The search text; empty for the whole list. */
  searchText: string;
}
