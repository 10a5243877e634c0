import { Asset } from 'expo-asset';
import Constants from 'expo-constants';

let cachedUri: string | null = null;

const icon = () => Asset.fromModule(require('../../../../assets/icon.png'));

/** How other apps of the phone, its media controls among them, reach a picture that is built into this one. */
export function androidDrawableArtworkUri(name?: string | null, packageName?: string | null): string | null {
  return name && packageName && /^[a-z0-9_]+$/.test(name)
    ? `android.resource://${packageName}/drawable/${name}`
    : null;
}

const artworkUriOf = ({ uri, localUri }: Asset): string | null =>
  androidDrawableArtworkUri(uri, Constants.expoConfig?.android?.package) || localUri || uri || null;

/** The app's icon, as the picture of what plays. */
export function brandArtworkUri(): string | null {
  try {
    cachedUri ??= artworkUriOf(icon());
  } catch {}
  return cachedUri;
}

/** Makes the icon available on the device first. */
export async function ensureBrandArtworkUri(): Promise<string | null> {
  try {
    cachedUri = artworkUriOf(await icon().downloadAsync()) ?? cachedUri;
  } catch {}
  return brandArtworkUri();
}
