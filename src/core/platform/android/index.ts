import type { PlatformAdapters } from '../types';
import { androidAuthAdapter } from './auth';
import { androidLinksAdapter } from './links';
import { androidMediaAdapter } from './media';
import { androidPermissionsAdapter } from './permissions';
import { androidPushAdapter } from './push';
import { androidShareAdapter } from './share';
import { androidSystemAdapter } from './system';

export const androidPlatformAdapters: PlatformAdapters = {
  os: 'android',
  auth: androidAuthAdapter,
  push: androidPushAdapter,
  media: androidMediaAdapter,
  links: androidLinksAdapter,
  permissions: androidPermissionsAdapter,
  share: androidShareAdapter,
  system: androidSystemAdapter,
};
