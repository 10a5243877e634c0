import { useState } from 'react';
import { type MessageImageSequenceItem, messageImageIndexOf } from './imageSequence';

interface Shown {
  id: string;
  /** The position on the strip. It does not change when older images are added. */
  slot: number;
  /** The images next to this one, in case this one is deleted. */
  olderId?: string;
  newerId?: string;
}

/** The current image. It is identified by its ID, because its position changes when older images are loaded. */
export function useShownImage(items: readonly MessageImageSequenceItem[], initialId: string) {
  const [shown, setShown] = useState<Shown>({ id: initialId, slot: 0 });
  const position = messageImageIndexOf(items, shown.id);
  const olderId = items[position - 1]?.attachmentId;
  const newerId = items[position + 1]?.attachmentId;
  if (position >= 0 && (olderId !== shown.olderId || newerId !== shown.newerId)) {
    setShown({ ...shown, olderId, newerId });
  }
  return {
    /** Negative when the image is no longer available. */
    position,
    slot: shown.slot,
    /** The position of the image next to this one; negative when there is none. */
    beside: (step: 1 | -1) => messageImageIndexOf(items, (step === 1 ? shown.newerId : shown.olderId) ?? ''),
    show: (id: string, slot: number) => setShown({ id, slot }),
  };
}
