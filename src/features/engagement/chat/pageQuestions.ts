import { encodePageRef, type PageRef } from '@/core/content/pageRef';
import { services, usePrincipal } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createDrafts } from '@/core/unsent';

/** What is typed under each page. It is still there after a sign-in on the way. */
const drafts = createDrafts({
  key: DEVICE_KEYS.pageQuestions,
  texts: ['text'],
  person: () => principalOf(services().session),
});

export const usePageQuestion = (page: PageRef): string =>
  drafts.useDraft(usePrincipal(), encodePageRef(page))?.text ?? '';

export const writePageQuestion = (page: PageRef, text: string): void =>
  drafts.write(encodePageRef(page), text ? { text } : null);

const written = (page: PageRef) => drafts.get(encodePageRef(page))?.text.trim() ?? '';

/** Puts a question into the field, unless something else is being written there. */
export function offerPageQuestion(page: PageRef, question: string): void {
  if (!written(page)) writePageQuestion(page, question);
}

/** It is being asked. What else is being written stays. */
export function takePageQuestion(page: PageRef, question: string): void {
  if (written(page) === question) writePageQuestion(page, '');
}
