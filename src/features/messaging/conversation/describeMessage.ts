import type { PendingFile } from '../attachments/createAttachmentList';
import { playingTime } from '../attachments/texts';
import { fileIds } from '../messageFields';

/** Represents an unsent message by its text and the names of its files. */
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
