// Questions to the assistant about the user's own notes. The server first puts the notes into a bundle.

import {
  flag,
  id,
  listOf,
  number,
  or,
  orNull,
  type Parsed,
  type Parser,
  record,
  text,
  typed,
  type Version,
  version,
} from '../parsers';
import type { DomainOperations } from './operationRecords';

const emptyAsNull: Parser<string | null> = (value) => (typeof value === 'string' && value ? value : null);

const item = or(
  record({ bodyPreview: emptyAsNull, body: emptyAsNull, excerpt: emptyAsNull, title: emptyAsNull }),
  { bodyPreview: null, body: null, excerpt: null, title: null },
);

const contextBundle = record({
  bundleId: id,
  /** The user's acknowledgement applies only to this version. */
  bundleVersion: or(version, 0),
  /**
   * "draft": a question can be asked. "consumed": it has been asked. With any other status, the bundle is no longer
   * valid.
   */
  status: text,
  /**
   * Whether the user first has to confirm that private messages in the bundle are used. A question is possible only
   * when this is false.
   */
  requiresReview: orNull(flag),
  /** Has to be sent with the question. Null when no question is possible. */
  bundleReceipt: orNull(text),
  conversationId: or(id, ''),
  itemCount: or(number, 0),
  characterCount: or(number, 0),
  redactedItemCount: or(number, 0),
  items: or(listOf(item), []),
});
export type NotesContextBundle = Parsed<typeof contextBundle>;
export type NotesContextItem = Parsed<typeof item>;

/** A question. `clientMessageId` stays the same when it is sent again. */
export interface StudySendBody {
  schemaVersion: 'study-conversation-send-v1';
  clientMessageId: string;
  userText: string;
  inputDerivations: [];
  model: string;
  sendMode: 'initial_with_context';
  studyContext: { bundleId: string; bundleReceipt: string };
}

export const noteQuestionOperations = {
  /**
   * Status 409 means that the user has to confirm the question elsewhere first. The idempotency key of this request is
   * then the ID of the confirmation.
   */
  createNotesAskAiDraft: {
    body: typed<{ mode: 'ids'; orderedItems: { id: string; expectedVersion: Version }[] }>(),
    response: record({ bundleId: id }),
  },
  /** The status is "cancelled", unless the time for the confirmation had already run out. */
  cancelNotesAskAiConfirmation: {
    body: typed<Record<string, never>>(),
    response: record({ status: or(text, '') }),
  },
  getNotesContextBundle: { response: contextBundle },
  acknowledgeNotesContextBundleRedaction: { body: typed<{ expectedBundleVersion: Version }>() },
  discardNotesContextBundle: {},
  /** The response is a stream. */
  sendStudyConversationMessage: { body: typed<StudySendBody>() },
} satisfies DomainOperations;
