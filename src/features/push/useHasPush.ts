import { services, useFlag } from '@/core/services';

/** Whether this release and this device can have notifications at all. */
export const useHasPush = (): boolean => useFlag('push_notifications') && services().platform.push.supported;
