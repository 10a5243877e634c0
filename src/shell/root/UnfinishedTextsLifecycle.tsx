import { useEffect } from 'react';
import { replies } from '@/features/hub/inbox/replies';
import { recoverPickedImages } from '@/features/messaging/composer/recoverPickedImages';
import { messageOutbox } from '@/features/messaging/messageOutbox';
import { newNotes } from '@/features/notes/noteDrafts';
import { useIsForeground } from '@/ui/hooks';

/** The other outboxes have no history in which a text could be looked up, so they wait until the user sees the text. */
const OUTBOXES = [messageOutbox, replies, newNotes];

/**
 * Recovers images that were chosen while the app was closed. Sends the texts that the last run of the app has not sent,
 * and finds out whether the server has those that it was sending.
 */
export function UnfinishedTextsLifecycle() {
  const isForeground = useIsForeground();
  useEffect(() => {
    if (isForeground) recoverPickedImages();
  }, [isForeground]);
  useEffect(() => {
    for (const outbox of OUTBOXES) outbox.start();
  }, []);
  return null;
}
