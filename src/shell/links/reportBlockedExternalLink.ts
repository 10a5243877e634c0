import { services } from '@/core/services';
import type { LinkBlockReason } from './outboundLinks';

/** For the place that tells the user so. The address itself is never reported. */
export const reportBlockedExternalLink = (surface: string, reason: LinkBlockReason): void =>
  services().telemetry.log('warn', 'external_link_blocked', { surface, reason });
