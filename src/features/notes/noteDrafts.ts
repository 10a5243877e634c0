import { services } from '@/core/services';
import { principalOf } from '@/core/session/principal';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createDrafts } from '@/core/unsent';

/** Among the drafts, the one that will be a note; the others are remarks on the notes with their ids. */
export const NEW_NOTE = 'new';

const drafts = createDrafts({
  key: DEVICE_KEYS.noteDrafts,
  texts: ['text'],
  person: () => principalOf(services().session),
});

/** Null forgets the draft. */
export const writeDraft = (about: string, text: string | null) =>
  drafts.write(about, text === null ? null : { text });
export const { useDraft, isStill: isDraftStill } = drafts;
