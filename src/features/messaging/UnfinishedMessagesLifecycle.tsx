import { useEffect } from 'react';
import { useIsForeground } from '@/ui/hooks';
import { recoverPickedImages } from './composer/recoverPickedImages';
import { messageOutbox } from './messageOutbox';

/** Looks for pictures that came while the app was away, and sends what its last run had no time for. */
export function UnfinishedMessagesLifecycle() {
  const isForeground = useIsForeground();
  useEffect(() => {
    if (isForeground) recoverPickedImages();
  }, [isForeground]);
  useEffect(messageOutbox.start, []);
  return null;
}
