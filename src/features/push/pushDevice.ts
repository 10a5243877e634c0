import type { PushDevice } from '@/core/contract/records/push';
import type { Services } from '@/core/services';

const LOCALES = [
  'zh-Hans',
  'zh-Hant',
  'en',
  'ja',
  'ko',
  'th',
  'vi',
  'my',
  'km',
  'lo',
  'si',
  'bo',
  'mn',
  'ne',
  'hi',
  'bn',
  'id',
  'ru',
];

/** Returns the language for notifications that fits the device's, if there is one. */
export function deviceLocale(tag = Intl.DateTimeFormat().resolvedOptions().locale): string | undefined {
  if (LOCALES.includes(tag)) return tag;
  const normal = tag.replace('_', '-');
  if (/^zh-(TW|HK|MO|Hant)/i.test(normal)) return 'zh-Hant';
  if (/^zh/i.test(normal)) return 'zh-Hans';
  return LOCALES.find((locale) => locale === normal.split('-', 1)[0]);
}

/** What the server needs to send notifications to this device. */
export function describeDevice(
  { config, platform, session }: Pick<Services, 'config' | 'platform' | 'session'>,
  token: string,
): PushDevice {
  const isApple = platform.os === 'ios';
  const isSandbox = config.profile === 'development' || config.profile === 'fixture';
  return {
    installId: session.getInstallId(),
    platform: platform.os,
    provider: isApple ? 'apns' : 'fcm',
    token,
    environment: isApple ? (isSandbox ? 'sandbox' : 'production') : undefined,
    appVersion: config.appVersion,
    locale: deviceLocale(),
  };
}
