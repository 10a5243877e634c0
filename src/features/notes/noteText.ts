import type { Note } from '@/core/contract/records/notes';

export const noteBodyPreview = ({ bodyPreview, body }: Pick<Note, 'body' | 'bodyPreview'>): string =>
  bodyPreview ?? body;

const MISSING_SOURCES = new Map([
  ['recalled', '来源已撤回'],
  ['unpublished', '来源未公开'],
  ['temporarily_unavailable', '来源暂不可用'],
]);

/** The title of the text that a note is from, and whether that text is still available. */
export function sourceStateLabel({ source }: Pick<Note, 'source'>): { label: string; muted: boolean } {
  const { title, availability } = source;
  if (availability === 'available') return { label: title, muted: false };
  const state = MISSING_SOURCES.get(availability) ?? '来源不可用';
  return { label: [title, state].filter(Boolean).join(' · '), muted: true };
}
