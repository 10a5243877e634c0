import { createPublicPageShare, type PublicPage, type ShareOutcome } from './publicPageShare';
import { openShareSheet } from './shareSheet';

const MODAL_EXIT_MS = 350;

const share = createPublicPageShare(openShareSheet);

/** Opens the system's share sheet for a public page. Throws when the URL is not a plain https one. */
export async function sharePublicPage(page: PublicPage): Promise<ShareOutcome> {
  // The pressed look is drawn before the sheet opens.
  await new Promise(requestAnimationFrame);
  return share(page);
}

/** Waits until one of the app's own sheets has closed. The system's share sheet must not open before that. */
export const waitForOwnedModalDismissal = () =>
  new Promise<void>((resolve) => setTimeout(resolve, MODAL_EXIT_MS));
