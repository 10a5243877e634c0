/*
 * Lets a user put selected notes before the assistant and ask one question about them. A draft
 * stores only note IDs; `toBundle` reads the notes again on each call and derives version, status
 * and receipt from their current state. If private messages are among them, the user first
 * acknowledges the redaction, which makes the receipt available. `sendStudyConversationMessage`
 * demands that receipt, and the saved answer marks the bundle as consumed. Requests that need
 * permission wait in a separate map until the client repeats them.
 */
import { randomUUID } from 'node:crypto';
import type { NotesContextBundle } from '@/core/contract/records/noteQuestions';
import type { Account } from '../../accounts';
import { defineArea, defineState } from '../../area';
import type { OperationRequest } from '../../operation';
import { HttpProblem, invalid, notFound } from '../../problems';
import type { State } from '../../state';
import { notesOf } from '../notes/noteArea';
import type { StoredNote } from '../notes/storedNote';
import { streamReply } from './streamReply';

const MAX_NOTES = 50;
/** A note with this text is sent to a model only after the user has allowed it on another device. */
const ASK_FIRST = '先问我';

/** Selected notes, as the context of one question to the assistant. */
interface Bundle {
  id: string;
  ownerId: string;
  conversationId: string;
  noteIds: string[];
  status: 'draft' | 'consumed' | 'discarded';
  /** The version in which the user has confirmed how private messages are redacted. */
  reviewedVersion: NotesContextBundle['bundleVersion'] | null;
  /** The ID of the question that was answered. Only this question may be sent again. */
  clientMessageId: string | null;
}

const bundles = defineState(() => new Map<string, Bundle>());
/** Requests that wait for the user's permission, by idempotency key. */
const pendingRequests = defineState(() => new Map<string, { ownerId: string; isAllowed: boolean }>());

const isPrivate = ({ sourceType }: StoredNote) => sourceType === 'dm_message';

/** Only the beginning of a private message is sent to a model. */
const redacted = (text: string) => text.replace(/(?<=^.*?[，。]).+/su, '▇▇▇▇');

function textOf(note: StoredNote): string {
  // A private `你好，明天见` becomes `你好，▇▇▇▇`: everything after the first `，` or `。` is replaced, line
  // breaks included. The annotation is added afterwards and stays whole.
  const body = isPrivate(note) ? redacted(note.body) : note.body;
  return note.annotation ? `${body}\n\n批注：${note.annotation}` : body;
}

function toBundle(state: State, account: Account, bundle: Bundle): NotesContextBundle {
  const own = notesOf(state, account);
  // Keeps the order the user chose and drops notes that can no longer be found.
  const notes = bundle.noteIds.flatMap((id) => own.find((note) => note.id === id) ?? []);
  const isWhole = notes.length === bundle.noteIds.length;
  // `expired` is worked out here and never stored. It applies only to drafts; a consumed or
  // discarded bundle keeps its status even if notes disappear.
  const status = bundle.status === 'draft' && !isWhole ? 'expired' : bundle.status;
  // The sum of the note versions. Versions 1 and 3 give 4; when the second note reaches 4 the sum
  // is 5, and an earlier review or receipt no longer matches.
  const bundleVersion = notes.reduce((sum, { version }) => sum + version, 0);
  // A review counts for one version only, so a changed note calls for a new one. Bundles without
  // private messages never need it.
  const requiresReview = notes.some(isPrivate) && bundle.reviewedVersion !== bundleVersion;
  const items = notes.map((note) => ({
    title: isPrivate(note) ? '私信' : note.title,
    body: textOf(note),
    bodyPreview: null,
    excerpt: null,
  }));
  // The receipt is null unless the bundle is a draft with no review outstanding, which is what
  // blocks the question until then. Characters are counted by code point, so an emoji outside the
  // basic plane counts once and not twice.
  return {
    bundleId: bundle.id,
    bundleVersion,
    status,
    requiresReview,
    bundleReceipt: status === 'draft' && !requiresReview ? `${bundle.id}.${bundleVersion}` : null,
    conversationId: bundle.conversationId,
    itemCount: notes.length,
    characterCount: items.reduce((sum, { body }) => sum + [...body].length, 0),
    redactedItemCount: notes.filter(isPrivate).length,
    items,
  };
}

function findBundle({
  param,
  state,
  account,
}: Pick<OperationRequest<'getNotesContextBundle'>, 'param' | 'state' | 'account'>) {
  const bundle = bundles(state).get(param('bundleId'));
  // An unknown bundle and one of another account end in the same answer.
  if (bundle?.ownerId !== account.id) throw notFound('bundle');
  return bundle;
}

export const noteQuestionArea = defineArea({
  handlers: {
    createNotesAskAiDraft({ body, headers, account, state }) {
      const key = headers.get('idempotency-key');
      if (!key) throw invalid({ 'Idempotency-Key': 'is missing' });
      // Another mode or a malformed list becomes an empty one, which the next check refuses.
      const wanted = body.mode === 'ids' && Array.isArray(body.orderedItems) ? body.orderedItems : [];
      if (wanted.length === 0 || wanted.length > MAX_NOTES)
        throw invalid({ orderedItems: 'are too few or many' });
      const own = notesOf(state, account);
      const notes = wanted.map(({ id, expectedVersion }) => {
        const note = own.find((each) => each.id === id);
        // One note edited since the user selected it refuses the whole request, before anything is
        // stored.
        if (note?.version !== expectedVersion) throw invalid({ orderedItems: 'have changed' });
        return note;
      });
      // Undefined on the first attempt and false while waiting; both mean not yet allowed. The
      // client has to come back with the same key to make use of a permission.
      const isAllowed = pendingRequests(state).get(key)?.isAllowed;
      // Tests the text as a model would get it, so the words don't count where they are redacted,
      // but do count in an annotation.
      if (notes.some((note) => textOf(note).includes(ASK_FIRST)) && !isAllowed) {
        pendingRequests(state).set(key, { ownerId: account.id, isAllowed: false });
        throw new HttpProblem(409, 'AWAITING_OWNER_CONFIRMATION');
      }
      // A permission is good for one bundle. Using the key again for such notes asks the user
      // anew.
      pendingRequests(state).delete(key);
      // The conversation ID is made here, together with the bundle, and later leads from a
      // question back to it.
      const bundle: Bundle = {
        id: randomUUID(),
        ownerId: account.id,
        conversationId: randomUUID(),
        noteIds: notes.map(({ id }) => id),
        status: 'draft',
        reviewedVersion: null,
        clientMessageId: null,
      };
      bundles(state).set(bundle.id, bundle);
      return { bundleId: bundle.id };
    },

    cancelNotesAskAiConfirmation({ param, account, state }) {
      const id = param('clientActionId');
      // `delete` runs only if the owner matches, and returns true if it removed the entry. An
      // unknown key, or one already used, gives `expired`.
      const wasPending =
        pendingRequests(state).get(id)?.ownerId === account.id && pendingRequests(state).delete(id);
      return { status: wasPending ? 'cancelled' : 'expired' };
    },

    getNotesContextBundle: (request) => toBundle(request.state, request.account, findBundle(request)),

    acknowledgeNotesContextBundleRedaction(request) {
      const bundle = findBundle(request);
      const { status, bundleVersion } = toBundle(request.state, request.account, bundle);
      // The client names the version it has shown, so a user can't confirm a redaction of notes
      // that have changed meanwhile.
      if (status !== 'draft' || request.body.expectedBundleVersion !== bundleVersion) {
        throw new HttpProblem(409, 'CONTEXT_BUNDLE_CHANGED');
      }
      bundle.reviewedVersion = bundleVersion;
    },

    discardNotesContextBundle(request) {
      const bundle = findBundle(request);
      if (bundle.status === 'consumed') throw new HttpProblem(409, 'CONTEXT_BUNDLE_CONSUMED');
      bundle.status = 'discarded';
    },

    sendStudyConversationMessage(request) {
      const { param, body, account, state } = request;
      const conversationId = param('conversationId');
      // The map is keyed by bundle ID, hence the search; each bundle has its own conversation ID.
      const bundle = [...bundles(state).values()].find((each) => each.conversationId === conversationId);
      if (bundle?.ownerId !== account.id) throw notFound('conversation');
      const { clientMessageId, userText, model, studyContext } = body;
      if (!clientMessageId || !userText?.trim() || !model) throw invalid({ userText: 'is no question' });
      const { bundleReceipt } = toBundle(state, account, bundle);
      const isRepeat = bundle.clientMessageId === clientMessageId;
      // A consumed bundle has no receipt, so a second, different question fails here. The answered
      // question itself passes without one.
      if (!isRepeat && (!bundleReceipt || studyContext?.bundleReceipt !== bundleReceipt)) {
        throw new HttpProblem(409, 'CONTEXT_BUNDLE_CHANGED');
      }
      return streamReply(request, {
        text: userText,
        clientMessageId,
        conversationId,
        model,
        reason: { type: 'note_question', description: '向笔记提问' },
        isPending: true,
        // Until an answer is saved the bundle stays a draft, and its receipt can be used for
        // another attempt. Both fields are set together, so a consumed bundle can tell which
        // question used it.
        save() {
          Object.assign(bundle, { status: 'consumed', clientMessageId });
        },
      });
    },
  },
  controls: {
    /** Grants all waiting requests, as the user would on another device. */
    allowNoteQuestions(state) {
      // Only sets the flag; the bundle is made when the client repeats its request.
      for (const request of pendingRequests(state).values()) request.isAllowed = true;
    },
  },
});
