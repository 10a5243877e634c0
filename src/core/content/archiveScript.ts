import type { ArchiveScriptDocument } from '@/core/contract/records/documents';
import { YOUTUBE_VIDEO_ID } from '@/core/contract/videoId';
import { isRecord } from '@/core/isRecord';
import { unwrap } from '@/core/operations';
import type { Invoke } from '@/core/operations/types';
import {
  DocumentContractError,
  isCaptureDescriptor,
  isNonEmptyString,
  isPrivateResponse,
  MAX_DOCUMENT_BYTES,
} from './ownerDocument';
import { utf8ByteLength } from './unicodeLength';

const SCHEMA = 'quillspire.video-archive-script/1';

export type ArchiveScriptContractReason =
  'invalid-video-id' | 'response-cache-policy' | 'response-shape' | 'response-identity' | 'response-size';

export class ArchiveScriptContractError extends DocumentContractError<ArchiveScriptContractReason> {
  override readonly name = 'ArchiveScriptContractError';

  constructor(reason: ArchiveScriptContractReason) {
    super('getVideoArchiveScript', reason);
  }
}

export interface ArchiveScriptPort {
  /** Loads the script of a video for a signed-in user, with the data for saving excerpts of it. */
  load(youtubeVideoId: string, signal?: AbortSignal): Promise<ArchiveScriptDocument>;
}

function findViolation(body: unknown, youtubeVideoId: string): ArchiveScriptContractReason | null {
  if (!isRecord(body)) return 'response-shape';
  const { scriptText, pageRef } = body;
  const hasShape =
    body.schema === SCHEMA &&
    body.projectionVersion === 'plain-text-v1' &&
    (body.contentLocale === 'zh-Hans' || body.contentLocale === 'en') &&
    isNonEmptyString(body.title) &&
    typeof body.publishedAt === 'string';
  if (!hasShape || !isNonEmptyString(scriptText)) return 'response-shape';
  if (!isRecord(pageRef) || pageRef.surface !== 'archive' || pageRef.pageId !== youtubeVideoId) {
    return 'response-identity';
  }
  if (utf8ByteLength(scriptText) > MAX_DOCUMENT_BYTES) return 'response-size';
  return isCaptureDescriptor(body.capture) ? null : 'response-shape';
}

export function createArchiveScriptPort(invoke: Invoke): ArchiveScriptPort {
  return {
    async load(youtubeVideoId, signal) {
      if (!YOUTUBE_VIDEO_ID.test(youtubeVideoId)) throw new ArchiveScriptContractError('invalid-video-id');
      const result = await invoke<ArchiveScriptDocument>('getVideoArchiveScript', {
        params: { path: { youtubeVideoId } },
        signal,
      });
      if (!isPrivateResponse(result.response)) throw new ArchiveScriptContractError('response-cache-policy');
      const document = unwrap(result);
      const violation = findViolation(document, youtubeVideoId);
      if (violation) throw new ArchiveScriptContractError(violation);
      return document;
    },
  };
}
