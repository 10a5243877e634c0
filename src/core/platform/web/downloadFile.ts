import { readFile } from '../files';

const nameOf = (uri: string): string => decodeURIComponent(uri.slice(uri.lastIndexOf('/') + 1));

export const fileAt = async (uri: string, type?: string): Promise<File> =>
  new File([await readFile(uri)], nameOf(uri), { type });

/** Saves a file to the browser's downloads. */
export function downloadFile(file: File): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  // The browser still reads the file after the click.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
