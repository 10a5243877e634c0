/*
 * Collects the videos that have a transcript and delivers the text in two ways: as a file on the
 * public host for free videos, and through a handler that adds a capture. The collection joins a
 * handwritten list with those series episodes for which a short text exists. Both ways read the
 * text through readScript, so they agree on revisions and line breaks. Other areas use the
 * exported map and scriptUrl to decide whether and where a video links to its script.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { PUBLIC_FILES_HOST } from '@/core/contract/origins';
import { defineArea, defineState } from '../area';
import { textContent } from '../bytes';
import type { Clip } from '../captions';
import { notFound } from '../problems';
import { readShortTexts } from '../shortTexts';
import type { State } from '../state';
import { writeRiverYear } from '../transcripts/riverYear';
import { captureOf, revisedText } from './captures';
import { episodesOf, SAMPLE_SERIES } from './videoSeries';

interface TranscribedVideo {
  youtubeVideoId: string;
  title: string;
  clip: Clip;
  /**
   * Has an offset from UTC. The archive sorts by the parsed time, so values with +09:00 and values
   * with Z can be mixed.
   */
  publishedAt: string;
  /** The transcripts of free videos are also on the public files host. */
  access: 'free' | 'members';
  /** Creates the text if it is in no file. */
  write?: () => string;
  /** The line breaks of the program that wrote the transcript. */
  lineBreak?: string;
}

/** Videos with a transcript. Its file in transcripts/ has the ID of the video as its name. */
export const TRANSCRIBED_VIDEOS: TranscribedVideo[] = [
  {
    youtubeVideoId: 'n1ghtRain-M',
    title: '听雨：杂念不用扫干净',
    clip: 'rain',
    publishedAt: '2026-04-18T21:00:00+09:00',
    access: 'members',
  },
  {
    youtubeVideoId: 'q7Rivr-Dusk',
    title: '河边十分钟：怎样跟一天告别',
    clip: 'lake',
    publishedAt: '2026-03-27T20:30:00+09:00',
    access: 'free',
  },
  {
    youtubeVideoId: 'Tea4Two_x9k',
    title: '倒茶的时候，眼睛看哪里',
    clip: 'tea',
    publishedAt: '2026-02-20T08:00:00+09:00',
    access: 'free',
  },
  {
    youtubeVideoId: 'wa1k-Slow_7',
    title: '从书店走到桥头',
    clip: 'autumn',
    publishedAt: '2026-01-16T08:00:00+09:00',
    access: 'free',
  },
  {
    youtubeVideoId: 'kettle-7m30',
    title: '等水开：七分半钟里的一场谈话',
    clip: 'tea',
    publishedAt: '2026-01-12T20:00:00+09:00',
    access: 'free',
    lineBreak: '\r\n',
  },
  {
    youtubeVideoId: 'RiverYear-1',
    title: '河边的一年：三百六十五则',
    clip: 'boat',
    publishedAt: '2026-01-05T20:00:00+09:00',
    access: 'free',
    write: writeRiverYear,
  },
];

/** Episodes with a short text. In these files, its heading is the beginning of the episode's title. */
const shortTexts = ['fables.md', 'talks.md'].flatMap((file) => readShortTexts('transcripts', file));
/**
 * An episode without a matching text is dropped, because flatMap removes the empty array. A
 * heading 守株待兔, for example, matches the episode 守株待兔：兔子没有再来的那些天. If several headings fit, the
 * first one counts.
 */
const EPISODES: TranscribedVideo[] = SAMPLE_SERIES.flatMap(episodesOf).flatMap((video) => {
  const text = shortTexts.find(({ title }) => video.title.startsWith(title));
  return text ? { ...video, write: () => text.body } : [];
});

/** By video ID. */
export const TRANSCRIPTS = new Map(
  [...TRANSCRIBED_VIDEOS, ...EPISODES].map((video) => [video.youtubeVideoId, video]),
);

/**
 * The link in the video archive and the published file both take their address from here, so they
 * cannot drift apart.
 */
export const scriptUrl = (youtubeVideoId: string) =>
  `https://${PUBLIC_FILES_HOST}/tasks/${youtubeVideoId}/script.txt`;

const pageOf = (youtubeVideoId: string) => ({ surface: 'archive', pageId: youtubeVideoId }) as const;

/**
 * The order matters: the end is trimmed and the revision applied while lines still end with \n,
 * and only then does the video get its own line breaks. The source needs bare \n where lineBreak
 * is \r\n, or each carriage return would be doubled.
 */
function readScript(state: State, { youtubeVideoId, write, lineBreak = '\n' }: TranscribedVideo): string {
  // Runs only for a video without a write function, so a video with one needs no file in
  // transcripts/.
  const file = () => readFileSync(join(__dirname, '..', 'transcripts', `${youtubeVideoId}.txt`), 'utf8');
  const script = (write ?? file)().trimEnd();
  return revisedText(state, pageOf(youtubeVideoId), script).replaceAll('\n', lineBreak);
}

/**
 * Hands over a function instead of the finished text. The script is read when that function is
 * called, with the revision that the state holds at that time.
 */
function publishTranscripts(state: State): void {
  for (const video of TRANSCRIPTS.values()) {
    if (video.access === 'free') {
      state.staticFiles.put(scriptUrl(video.youtubeVideoId), () => textContent(readScript(state, video)));
    }
  }
}

export const transcriptArea = defineArea({
  state: defineState(publishTranscripts),
  handlers: {
    getVideoArchiveScript({ param, account, state, now }) {
      const video = TRANSCRIPTS.get(param('youtubeVideoId'));
      if (!video) throw notFound('script');
      const { youtubeVideoId, title, publishedAt } = video;
      // The response and the capture get this same string, including the \r\n of a video that has
      // them, so a position in one fits the other.
      const scriptText = readScript(state, video);
      const pageRef = pageOf(youtubeVideoId);
      const contentLocale = 'zh-Hans';
      return {
        schema: 'quillspire.video-archive-script/1',
        projectionVersion: 'plain-text-v1',
        contentLocale,
        title,
        publishedAt,
        scriptText,
        pageRef,
        capture: captureOf({ state, account, now }, { pageRef, contentLocale, title, text: scriptText }),
      };
    },
  },
});
