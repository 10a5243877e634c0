import { Asset } from 'expo-asset';
import Constants from 'expo-constants';

let cachedUri: string | null = null;

const icon = () => Asset.fromModule(require('../../../../assets/icon.png'));

/**
 * Media controls run in another process and cannot read the app's bundled files. This address gives them a built-in
 * image.
 */
export function androidDrawableArtworkUri(name?: string | null, packageName?: string | null): string | null {
  return name && packageName && /^[a-z0-9_]+$/.test(name)
    ? `android.resource://${packageName}/drawable/${name}`
    : null;
}

const artworkUriOf = ({ uri, localUri }: Asset): string | null =>
  androidDrawableArtworkUri(uri, Constants.expoConfig?.android?.package) || localUri || uri || null;

/** The app's icon, shown as artwork by media controls. */
export function brandArtworkUri(): string | null {
  try {
    cachedUri ??= artworkUriOf(icon());
  } catch {}
  return cachedUri;
}

/** Downloads the icon to the device if necessary, then returns its address. */
export async function ensureBrandArtworkUri(): Promise<string | null> {
  try {
    cachedUri = artworkUriOf(await icon().downloadAsync()) ?? cachedUri;
  } catch {}
  return brandArtworkUri();
}
