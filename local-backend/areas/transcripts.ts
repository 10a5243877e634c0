import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { PUBLIC_FILES_HOST } from '@/core/config/origins';
import { defineArea, remember } from '../area';
import { textContent } from '../bytes';
import { saveableCapture } from '../captures';
import { notFound } from '../operation';
import type { State } from '../state';

interface TranscribedVideo {
  youtubeVideoId: string;
  title: string;
  publishedAt: string;
  /** The transcripts of free videos lie on the public files host too. */
  access: 'free' | 'members';
}

/** The videos whose words have been written down, each in the file of the folder transcripts/ with its id. */
export const TRANSCRIBED_VIDEOS: TranscribedVideo[] = [
  {
    youtubeVideoId: 'n1ghtRain-M',
    title: '听雨：杂念不用扫干净',
    publishedAt: '2026-04-18T21:00:00+09:00',
    access: 'members',
  },
  {
    youtubeVideoId: 'q7Rivr-Dusk',
    title: '河边十分钟：怎样跟一天告别',
    publishedAt: '2026-03-27T20:30:00+09:00',
    access: 'free',
  },
  {
    youtubeVideoId: 'Tea4Two_x9k',
    title: '倒茶的时候，眼睛看哪里',
    publishedAt: '2026-02-20T08:00:00+09:00',
    access: 'free',
  },
  {
    youtubeVideoId: 'wa1k-Slow_7',
    title: '从书店走到桥头',
    publishedAt: '2026-01-16T08:00:00+09:00',
    access: 'free',
  },
];

export const scriptUrl = (youtubeVideoId: string) =>
  `https://${PUBLIC_FILES_HOST}/tasks/${youtubeVideoId}/script.txt`;

const readScript = (youtubeVideoId: string) =>
  readFileSync(join(__dirname, '..', 'transcripts', `${youtubeVideoId}.txt`), 'utf8').trimEnd();

function publishTranscripts({ shelf }: State): void {
  for (const { youtubeVideoId, access } of TRANSCRIBED_VIDEOS) {
    if (access === 'free')
      shelf.put(scriptUrl(youtubeVideoId), () => textContent(readScript(youtubeVideoId)));
  }
}

export const transcriptArea = defineArea({
  state: remember(publishTranscripts),
  handlers: {
    getVideoArchiveScript({ param, now }) {
      const video = TRANSCRIBED_VIDEOS.find(
        ({ youtubeVideoId }) => youtubeVideoId === param('youtubeVideoId'),
      );
      if (!video) throw notFound('script');
      const { youtubeVideoId, title, publishedAt } = video;
      const scriptText = readScript(youtubeVideoId);
      return {
        schema: 'quillspire.video-archive-script/1',
        projectionVersion: 'plain-text-v1',
        contentLocale: 'zh-Hans',
        title,
        publishedAt,
        scriptText,
        pageRef: { surface: 'archive', pageId: youtubeVideoId },
        capture: saveableCapture(scriptText, 'zh-Hans', now),
      };
    },
  },
});
