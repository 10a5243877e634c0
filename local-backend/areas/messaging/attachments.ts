/*
 * Takes files for messages from upload to download. An upload intent registers a pending
 * attachment and returns a target in the object store; once the bytes are there, the completion
 * call makes the attachment ready, after a delay for WebM audio. Attachments live in a map in the
 * messaging state, and messages refer to the same objects, so a change to a record shows up in
 * both. Completing and deleting are reserved for the uploader, while downloading is also open to
 * those who see the message.
 */
import { randomUUID } from 'node:crypto';
import { isDeepStrictEqual } from 'node:util';
import { defineArea } from '../../area';
import { bytesResponse } from '../../bytes';
import type { OperationRequest } from '../../operation';
import { HttpProblem, notFound } from '../../problems';
import { requireUniqueId } from './conversations';
import type { StoredAttachment } from './messagingStore';
import { messaging } from './state';
import { shownTo } from './views';

/** Time for converting a browser's recording into a format that plays on all devices. */
const CONVERSION_MS = 2000;

type AboutAttachment = Pick<OperationRequest<'getMessagingAttachment'>, 'param' | 'account' | 'state'>;

function ownUpload({ param, account, state }: AboutAttachment): StoredAttachment {
  const attachment = messaging(state).attachments.get(param('attachmentId'));
  // An unknown id gives undefined here, so it ends in the same 404 as another user's attachment.
  if (attachment?.ownerId !== account.id) throw notFound('attachment');
  return attachment;
}

/** The user's own upload, or an attachment of a message that the user can see. */
export function visibleAttachment({ param, account, state }: AboutAttachment): StoredAttachment {
  const { attachments, find } = messaging(state);
  const attachment = attachments.get(param('attachmentId'));
  if (!attachment) throw notFound('attachment');
  if (attachment.ownerId === account.id) return attachment;
  const { conversation, me } = find(attachment.conversationRef, account.id);
  // includes compares object identity, so the message has to hold the very object from the map.
  // Once a message is recalled, it no longer gives others access to its files; the owner has
  // already returned above.
  const isShown = shownTo(conversation, me).some(
    (message) => !message.isRecalled && message.attachments.includes(attachment),
  );
  if (!isShown) throw notFound('attachment');
  return attachment;
}

/**
 * 'image/png' gives image, 'audio/webm' gives audio, and 'application/pdf' falls through to file.
 */
const kindOf = (contentType: string) =>
  contentType.startsWith('image/') ? 'image' : contentType.startsWith('audio/') ? 'audio' : 'file';

export const messagingAttachmentArea = defineArea({
  handlers: {
    createMessagingAttachmentUploadIntent(request) {
      const { account, body, state } = request;
      const { attachments, find } = messaging(state);
      const { conversation } = find(body.conversationRef, account.id);
      if (conversation.kind === 'peer') requireUniqueId(request);
      // Looks for an earlier intent with the same client id, among this user's uploads only, so
      // two users can use the same id without a clash.
      let attachment = [...attachments.values()].find(
        ({ ownerId, declared }) =>
          ownerId === account.id && declared?.clientAttachmentId === body.clientAttachmentId,
      );
      // A repeat has to match the first request in every field. The same id with a different
      // sizeBytes, for example, is a conflict.
      if (attachment && !isDeepStrictEqual(attachment.declared, body)) {
        throw new HttpProblem(409, 'MESSAGING_IDEMPOTENCY_CONFLICT');
      }
      // A repeat keeps the first id, so it points to the same object in the store and does not
      // register a second attachment.
      const id = attachment?.record.id ?? randomUUID();
      const object = { surface: 'messaging', ownerId: account.id, attachmentId: id } as const;
      if (!attachment) {
        const { filename, contentType, sizeBytes } = body;
        attachment = {
          record: {
            id,
            kind: kindOf(contentType),
            filename,
            contentType,
            sizeBytes,
            availability: 'pending',
            downloadable: false,
          },
          ownerId: account.id,
          conversationRef: conversation.ref,
          isSent: false,
          declared: body,
          // Reads the store at the time of the call, which lets the completion step find out
          // whether the upload has arrived.
          content: () => state.objectStore.read(object),
        };
        attachments.set(id, attachment);
      }
      const { record } = attachment;
      // A repeat needs an upload URL that is still valid.
      return (now) => ({ attachment: record, upload: state.objectStore.issueTarget(object, body, now) });
    },

    completeMessagingAttachmentUpload(request) {
      const attachment = ownUpload(request);
      const { record } = attachment;
      if (!attachment.content()) throw new HttpProblem(422, 'ATTACHMENT_UPLOAD_INVALID');
      // The state is missing until the first completion. A repeated call skips this block, so it
      // neither restarts the conversion nor announces the attachment twice.
      if (record.state === undefined) {
        const { attachments, announce, find } = messaging(request.state);
        const finish = () => {
          // Changes the record in place, so a message that already holds the attachment shows it
          // as ready too.
          Object.assign(record, { state: 'ready', availability: 'ready', downloadable: true });
          // The user may have deleted the draft during the conversion; then there is nothing to
          // announce.
          if (!attachments.has(record.id)) return;
          announce(find(attachment.conversationRef, request.account.id).conversation, 'attachment.ready');
        };
        if (record.contentType !== 'audio/webm') finish();
        else {
          // Set before the timer starts, so the response shows 'processing' and a second call sees
          // that the work has begun.
          record.state = 'processing';
          setTimeout(finish, CONVERSION_MS).unref();
        }
      }
      return () => ({ attachment: record });
    },

    deleteMessagingAttachmentDraft(request) {
      const attachment = ownUpload(request);
      // After sending, the attachment belongs to a message, and deleting it would take the file
      // away from the people who see that message.
      if (attachment.isSent) throw new HttpProblem(409, 'ATTACHMENT_ALREADY_SENT');
      const { attachments } = messaging(request.state);
      // Both the entry and the stored bytes have to go: the map holds the description, the object
      // store the content.
      attachments.delete(attachment.record.id);
      request.state.objectStore.remove({
        surface: 'messaging',
        ownerId: request.account.id,
        attachmentId: attachment.record.id,
      });
    },

    async downloadMessagingAttachment(request) {
      const content = await visibleAttachment(request).content();
      // An attachment can be registered before its bytes have arrived, and until then a download
      // gives 404.
      if (!content) throw notFound('attachment');
      return bytesResponse(request, content, { 'Content-Type': 'application/octet-stream' });
    },
  },
});
