import { callServer } from '@/core/callServer';
import type { WebSession } from '@/core/contract/records/security';
import { isNotFound } from '@/core/operations';
import { fetchRecord } from '@/core/userRecords';
import type { ServerQuery } from '@/ui/state/serverQuery';

type Sessions = ServerQuery<{ sessions: WebSession[] }>;

/** The list's status, for the settings row. */
export function summaryOf({ data, isFetching, isPaused, error }: Sessions): string {
  if (isFetching || isPaused) return data ? '更新中…' : '检查中…';
  if (error) return '暂不可用';
  return data ? `已列出 ${data.sessions.length} 个会话` : '检查中…';
}

/** Says that the displayed list may be outdated; null when it is current. */
export function captionOf({ data, isFetching, isPaused, error }: Sessions): string | null {
  const hasSessions = !!data && data.sessions.length > 0;
  if (hasSessions && (isFetching || isPaused)) return '下方为上次查询结果，正在重新确认。';
  if (error && data) {
    return hasSessions
      ? '更新失败，下方为上次查询结果，可能已发生变化。'
      : '无法确认当前网页登录会话，请重试。';
  }
  return null;
}

/** Signs a browser out and refetches the list. Returns false when the browser may still be signed in. */
export async function endWebSession(userId: string, sessionRef: string): Promise<boolean> {
  const isEnded = await callServer('revokeMyWebSession', { params: { sessionRef } }).then(
    () => true,
    isNotFound,
  );
  const now = await fetchRecord(userId, 'listMyWebSessions');
  return isEnded || (!!now && !now.sessions.some((session) => session.sessionRef === sessionRef));
}
