import { services } from '@/core/services';

/** Tells the user which device they need. */
export const appleDeviceHint = (): string =>
  services().platform.os === 'android'
    ? '请在 iPhone 上完成此操作。'
    : '请在支持「通过 Apple 登录」的 Apple 设备上完成此操作。';
