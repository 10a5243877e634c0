import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import { services } from '@/core/services';
import { whileSignedIn } from '@/core/session/userScope';
import { sheetsClosed } from '@/ui/sheets/openWindows';

/**
 * Opens the system's share sheet for a downloaded file. The user may have opened a dialog during the download, so an
 * iPhone waits until it is closed. If the user signs out there, the promise never settles.
 */
export async function shareFile(file: LocalDownloadArtifact, title?: string): Promise<void> {
  await whileSignedIn(sheetsClosed());
  await services().share.shareLocal(file, title);
}
