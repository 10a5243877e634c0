import { downloadFile, fileAt } from './web/downloadFile';

/** Browsers save images as downloads, which need no permission. */
export const mayAddPhotos = async (): Promise<boolean> => true;

export const addPhoto = async (uri: string): Promise<void> => downloadFile(await fileAt(uri));
