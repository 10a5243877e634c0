import type { Note } from '@/core/contract/records/notes';

/** What stands for a note in a list. */
export const noteBodyPreview = ({ bodyPreview, body }: Pick<Note, 'body' | 'bodyPreview'>): string =>
  bodyPreview ?? body;

const MISSING_SOURCES = new Map([
  ['recalled', '来源已撤回'],
  ['unpublished', '来源未公开'],
  ['temporarily_unavailable', '来源暂不可用'],
]);

/** Where a note is from, and whether that is still there. */
export function sourceStateLabel({ source }: Pick<Note, 'source'>): { label: string; muted: boolean } {
  const { title, availability } = source;
  if (availability === 'available') return { label: title, muted: false };
  const state = MISSING_SOURCES.get(availability) ?? '来源不可用';
  return { label: [title, state].filter(Boolean).join(' · '), muted: true };
}
