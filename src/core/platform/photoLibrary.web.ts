import { downloadFile, fileAt } from './web/downloadFile';

/** A browser keeps pictures with the other downloads, and asks nobody. */
export const mayAddPhotos = async (): Promise<boolean> => true;

export const addPhoto = async (uri: string): Promise<void> => downloadFile(await fileAt(uri));
