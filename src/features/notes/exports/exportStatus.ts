import type { NotesExportJob } from '@/core/contract/records/notes';

const LABELS = new Map([
  ['NotesExportQueuedView', '排队中'],
  ['NotesExportFailedView', '导出失败'],
  ['NotesExportTerminalView', '已结束'],
]);

export const exportStatusLabel = ({ status, studyItemCount }: NotesExportJob): string =>
  status === 'NotesExportReadyView' ? `可下载 · ${studyItemCount} 条` : (LABELS.get(status) ?? '状态未知');

/** Whether the server is done with the export. */
export const isFinished = ({ status }: NotesExportJob): boolean =>
  status === 'NotesExportReadyView' ||
  status === 'NotesExportFailedView' ||
  status === 'NotesExportTerminalView';
