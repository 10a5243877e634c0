import { services, useFlag } from '@/core/services';

/** Whether this release and this device support notifications. */
export const useHasPush = (): boolean => useFlag('push_notifications') && services().platform.push.supported;
