import { createPublicPageShare, type PublicPage, type ShareOutcome } from './publicPageShare';
import { openShareSheet } from './shareSheet';

const MODAL_EXIT_MS = 350;

const share = createPublicPageShare(openShareSheet);

/** Offers a public web page to the other apps of the phone. Fails when the address is no clean https one. */
export async function sharePublicPage(page: PublicPage): Promise<ShareOutcome> {
  // The press is drawn before the sheet takes the screen.
  await new Promise(requestAnimationFrame);
  return share(page);
}

/** For a sheet of our own that closes in favour of the system's: the two must not meet. */
export const waitForOwnedModalDismissal = () =>
  new Promise<void>((resolve) => setTimeout(resolve, MODAL_EXIT_MS));
