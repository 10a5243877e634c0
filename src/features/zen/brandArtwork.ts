/** The app's own icon as the picture of the lock screen, or null. */
export async function ensureBrandArtworkUri(): Promise<string | null> {
  return null;
}
