import type { PendingFile } from '../attachments/createAttachmentList';
import { playingTime } from '../attachments/texts';
import { fileIds } from '../messageFields';

/** What stands for a message that the server does not have yet: its words, and its files by their names. */
export function describeMessage(
  { text, files }: { text: string; files: string },
  items: readonly PendingFile[],
): string {
  const ids = fileIds(files);
  const own = items.filter(({ file }) => ids.includes(file.clientAttachmentId));
  const names = own.map(({ file: { filename, durationMs } }) =>
    durationMs === undefined ? filename : `语音 ${playingTime(durationMs / 1000)}`,
  );
  return [text.trim(), ...names].filter(Boolean).join('\n');
}
