import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import type { MessagingAttachment } from '@/core/contract/records/messaging';
import { onReconnect } from '@/core/reachability';
import { acquireAttachment } from '../attachments/attachmentFiles';
import { createImageResidency } from './createImageResidency';

/** Loads these images while the component is mounted. The first one is the current image. */
export function useImageResidency(resident: readonly MessagingAttachment[]) {
  const [residency] = useState(() => createImageResidency(acquireAttachment));
  const pages = useStore(residency.pages);
  useEffect(() => residency.keep(resident), [residency, resident]);
  useEffect(() => () => residency.keep([]), [residency]);
  useEffect(() => onReconnect(() => residency.retryFailed()), [residency]);
  return { pages, retry: residency.retry };
}
