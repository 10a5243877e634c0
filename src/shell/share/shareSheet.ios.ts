import { requireNativeModule } from 'expo';
import type { OpenShareSheet, ShareOutcome } from './publicPageShare';

interface SystemShareModule {
  shareUrlAsync(url: string, title: string): Promise<ShareOutcome>;
}

/** Shares the address as an address, which iOS shows with a preview of the page. */
export const openShareSheet: OpenShareSheet = async ({ url, title }) =>
  requireNativeModule<SystemShareModule>('QuillspireSystemShare').shareUrlAsync(url, title);
