import { callServer } from '@/core/callServer';
import type { NotesExportDownloadSession, NotesExportJob } from '@/core/contract/records/notes';
import { ShareUnavailableError } from '@/core/files/share';
import { isApiError } from '@/core/operations';
import { services } from '@/core/services';
import { shareFile } from '@/shell/share/shareFile';
import { describeWriteError } from '@/ui/state/describeError';

export type RedeemableExport = Pick<NotesExportJob, 'exportId' | 'artifactVersion'>;

async function download(exportId: string, downloadSessionId: string) {
  const { downloads } = services();
  const path = { sessionId: downloadSessionId };
  const { totalLength } = await downloads.head({ operationId: 'headNotesExportContent', path });
  const archive = await downloads.download({
    operationId: 'downloadNotesExportContent',
    path,
    filename: `quillspire-notes-${exportId}.zip`,
    allowedContentTypes: ['application/zip'],
    expectedTotalLength: totalLength,
  });
  await shareFile(archive, 'Quillspire 摘录与笔记');
}

function downloadFailure(error: unknown): string {
  if (isApiError(error) && error.status === 410) return '下载会话已过期，请重新兑换';
  if (isApiError(error) && error.status === 416) return '导出文件已变化，请重新打开此页后再试';
  return '下载失败，请重试';
}

/**
 * Downloads an archive and shares it. Returns a message for the user, or null when the device cannot share files.
 * `onRedeemed` is called when the server has permitted the download.
 */
export async function shareExport(
  { exportId, artifactVersion }: RedeemableExport,
  onRedeemed: () => void,
): Promise<string | null> {
  let session: NotesExportDownloadSession;
  try {
    session = await callServer('redeemNotesExport', { params: { exportId }, body: { artifactVersion } });
  } catch (error) {
    return describeWriteError(error, '兑换失败', '兑换结果不确定，请重试');
  }
  onRedeemed();
  if (session.status !== 'NotesExportActiveDownloadSessionView') return '下载会话已结束，请重新兑换';
  try {
    await download(exportId, session.downloadSessionId);
    return '已交给系统分享';
  } catch (error) {
    return error instanceof ShareUnavailableError ? null : downloadFailure(error);
  }
}
