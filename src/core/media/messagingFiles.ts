import type { Action } from 'expo-image-manipulator';
import { isAnimatedPng, readImageSize } from '@/core/imageSize';
import { newIdempotencyKey } from '@/core/operations/idempotencyKey';
import { deleteCacheDirectory, deleteFile, fileSize, readFile } from '@/core/platform/files';
import { sha256Base64 } from '@/core/platform/sha256';
import {
  assertMime,
  MESSAGING_ATTACHMENT_LIMITS,
  type MessagingContentType,
  maxBytesForMessagingContentType,
  safeFilename,
} from './messagingLimits';

/** A file that is ready for the upload. */
export interface MessagingPreparedFile {
  clientAttachmentId: string;
  uri: string;
  filename: string;
  contentType: MessagingContentType;
  kind: 'image' | 'audio' | 'file';
  sizeBytes: number;
  sha256Base64: string;
  /** Only for voice messages. */
  durationMs?: number;
  /** The app has created the file and may delete it. */
  isOwned: boolean;
  /** Reads the file again each time. It is not kept in memory, because its message may be sent much later. */
  bytes(): Promise<Uint8Array<ArrayBuffer>>;
  /** Deletes the file if the app has created it, but never one of the photo library. Never rejects. */
  dispose(): Promise<void>;
}

interface LocalFile extends Pick<MessagingPreparedFile, 'uri' | 'contentType' | 'isOwned' | 'durationMs'> {
  name: string;
}

function kindOf(contentType: MessagingContentType): MessagingPreparedFile['kind'] {
  if (contentType.startsWith('image/')) return 'image';
  return contentType.startsWith('audio/') ? 'audio' : 'file';
}

/** The cache directories in which the pickers and the recorder of a phone store their files. */
const PICKER_DIRECTORIES = ['ImagePicker', 'DocumentPicker', 'ImageManipulator', 'Audio'];

/** Only for a sign-out: it also deletes the files of messages that are still to be sent. */
export const clearPickedFiles = () => Promise.all(PICKER_DIRECTORIES.map(deleteCacheDirectory));

/** Restores a file from its stored description. */
export const reopenFile = (
  file: Omit<MessagingPreparedFile, 'bytes' | 'dispose'>,
): MessagingPreparedFile => ({
  ...file,
  bytes: () => readFile(file.uri),
  async dispose() {
    if (file.isOwned) await deleteFile(file.uri).catch(() => {});
  },
});

export async function prepareFile(file: LocalFile): Promise<MessagingPreparedFile> {
  const { uri, contentType, isOwned, durationMs } = file;
  try {
    const sizeBytes = await fileSize(uri);
    if (!sizeBytes || sizeBytes > maxBytesForMessagingContentType(contentType)) {
      throw new RangeError(
        contentType.startsWith('image/')
          ? 'attachment size exceeds the 10 MiB image limit'
          : 'attachment size exceeds the 25 MiB limit',
      );
    }
    return reopenFile({
      clientAttachmentId: newIdempotencyKey(),
      uri,
      filename: safeFilename(file.name, `attachment-${Date.now()}`),
      contentType,
      kind: kindOf(contentType),
      sizeBytes,
      sha256Base64: await sha256Base64(await readFile(uri)),
      isOwned,
      ...(durationMs === undefined ? {} : { durationMs }),
    });
  } catch (error) {
    if (isOwned) await deleteFile(uri).catch(() => {});
    throw error;
  }
}

export interface PickedAsset {
  uri: string;
  name?: string | null;
  mimeType?: string | null;
}

const HEIC_NAME = /\.hei[cf]$/i;

const isHeic = ({ name, mimeType }: PickedAsset) =>
  /^image\/hei[cf]$/i.test(mimeType ?? '') || HEIC_NAME.test(name ?? '');

const PHOTO_QUALITY = 0.9;
const { maxImageBytes } = MESSAGING_ATTACHMENT_LIMITS;

/**
 * Encodes an image again. The new one has no metadata, such as the place where a photo was taken, and is not too large.
 */
async function encodeAgain(uri: string, format: 'jpeg' | 'png'): Promise<string> {
  const { manipulateAsync, SaveFormat } =
    require('expo-image-manipulator') as typeof import('expo-image-manipulator');
  const write = async (actions: Action[]) => {
    const saved = { compress: PHOTO_QUALITY, format: format === 'png' ? SaveFormat.PNG : SaveFormat.JPEG };
    return (await manipulateAsync(uri, actions, saved)).uri;
  };
  let written = await write([]);
  for (let tries = 0; tries < 3; tries++) {
    const bytes = await readFile(written);
    const size = readImageSize(bytes);
    if (bytes.length <= maxImageBytes || !size) break;
    await deleteFile(written);
    // Half the pixels need more than half the bytes.
    const share = 0.9 * Math.sqrt(maxImageBytes / bytes.length);
    written = await write([{ resize: { width: Math.floor(size.width * share) } }]);
  }
  return written;
}

/** The format in which an image has to be encoded again. Null if it stays as it is. */
async function formatToEncode(asset: PickedAsset): Promise<'jpeg' | 'png' | null> {
  if (isHeic(asset)) return 'jpeg';
  const type = assertMime(asset.mimeType);
  if (type === 'image/jpeg') return 'jpeg';
  const isTooLarge = type === 'image/png' && ((await fileSize(asset.uri)) ?? 0) > maxImageBytes;
  return isTooLarge && !isAnimatedPng(await readFile(asset.uri)) ? 'png' : null;
}

async function prepareAsset(asset: PickedAsset, isOwned: boolean): Promise<MessagingPreparedFile> {
  const name = asset.name || `photo-${Date.now()}.jpg`;
  const format = await formatToEncode(asset);
  if (!format) return prepareFile({ uri: asset.uri, name, contentType: assertMime(asset.mimeType), isOwned });
  const uri = await encodeAgain(asset.uri, format);
  if (isOwned) await deleteFile(asset.uri);
  return prepareFile({
    uri,
    name: name.replace(HEIC_NAME, '.jpg'),
    contentType: `image/${format}`,
    isOwned: true,
  });
}

/** Prepares all files or none: if one cannot be sent, the files that the app has created are deleted. */
export async function assetsToFiles(
  assets: PickedAsset[],
  isOwned: boolean,
): Promise<MessagingPreparedFile[]> {
  const prepared: MessagingPreparedFile[] = [];
  try {
    for (const asset of assets) prepared.push(await prepareAsset(asset, isOwned));
    return prepared;
  } catch (error) {
    await Promise.allSettled([
      ...prepared.map((file) => file.dispose()),
      ...(isOwned ? assets.map(({ uri }) => deleteFile(uri)) : []),
    ]);
    throw error;
  }
}
