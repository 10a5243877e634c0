import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import { services } from '@/core/services';
import { whileSignedIn } from '@/core/session/userScope';
import { sheetsClosed } from '@/ui/sheets/openWindows';

/**
 * Opens the system's share sheet for a file that has just been downloaded. Meanwhile, the user may have left the page, and
 * may be asked whether to sign out: after a sign-out, the promise never settles.
 */
export async function shareFile(file: LocalDownloadArtifact, title?: string): Promise<void> {
  await whileSignedIn(sheetsClosed());
  await services().share.shareLocal(file, title);
}
