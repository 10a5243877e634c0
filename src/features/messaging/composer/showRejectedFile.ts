import { MESSAGING_ATTACHMENT_LIMITS } from '@/core/media/messagingLimits';
import { showToast } from '@/ui/toastStore';

const { maxImageBytes, maxOtherBytes } = MESSAGING_ATTACHMENT_LIMITS;
const atMost = (bytes: number) => `不超过 ${bytes / 1024 / 1024} MB`;

const IMAGES = `PNG、JPEG 或 WebP，${atMost(maxImageBytes)}`;
const ACCEPTED = {
  图片: IMAGES,
  照片: IMAGES,
  音频: `MP3、M4A、WAV 或 WebM，${atMost(maxOtherBytes)}`,
  文件: `TXT、Markdown、CSV、PDF 或 DOCX，${atMost(maxOtherBytes)}`,
};

export type FileKind = keyof typeof ACCEPTED;

/** Says that a file cannot be attached, and which ones can. */
export const showRejectedFile = (kind: FileKind) =>
  showToast(`${kind}无法使用，请检查格式和大小：${ACCEPTED[kind]}`, { durationMs: 6000 });
