import { services } from '@/core/services';
import type { LinkBlockReason } from './outboundLinks';

/** Call this where the user is told that the link is blocked. The URL itself is never reported. */
export const reportBlockedExternalLink = (surface: string, reason: LinkBlockReason): void =>
  services().telemetry.log('warn', 'external_link_blocked', { surface, reason });
