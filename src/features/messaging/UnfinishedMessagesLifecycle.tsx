import { useEffect } from 'react';
import { useIsForeground } from '@/ui/hooks';
import { recoverPickedImages } from './composer/recoverPickedImages';
import { messageOutbox } from './messageOutbox';

/**
 * Recovers images that were chosen while the app was closed, and sends messages that the last run of the app has not
 * sent.
 */
export function UnfinishedMessagesLifecycle() {
  const isForeground = useIsForeground();
  useEffect(() => {
    if (isForeground) recoverPickedImages();
  }, [isForeground]);
  useEffect(messageOutbox.start, []);
  return null;
}
