import type { MessagingMessage } from '@/core/contract/records/messaging';
import { deriveMessageImageSequence } from './imageSequence';

/** Returns the messages of the next older page, or null if there is none. */
export type LoadOlderMessages = () => Promise<MessagingMessage[] | null>;

export const MESSAGE_IMAGE_LOAD_OLDER_PAGES_PER_GESTURE = 3;

/** Loads older messages until one has an image, or until there are no more. Stops after `maxPages`. */
export async function loadOlderUntilImage(
  loadOlder: LoadOlderMessages,
  maxPages = MESSAGE_IMAGE_LOAD_OLDER_PAGES_PER_GESTURE,
): Promise<'found' | 'no-images' | 'exhausted' | 'failed'> {
  try {
    for (let pages = 0; pages < maxPages; pages++) {
      const messages = await loadOlder();
      if (!messages) return 'exhausted';
      if (deriveMessageImageSequence(messages).length > 0) return 'found';
    }
    return 'no-images';
  } catch {
    return 'failed';
  }
}
