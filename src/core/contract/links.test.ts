import { APP_WEB_ORIGIN, PUBLIC_FILES_HOST, ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { firstRejectedInboxMarkdownLink, inboxMarkdownLinkTargets } from './inboxLinks';
import { name } from './parsers';
import { parseVideoArchiveScriptUrl, validateVideoWatchExternalLink } from './videoLinks';

test.each([
  ['[内容](/(main)/(tabs)/contents) 和 [词条](/wiki/breath "说明")', null],
  [`[官网](${ROOT_WEB_ORIGIN}/about)，或 <${APP_WEB_ORIGIN}/x>。`, null],
  [`[官网](${ROOT_WEB_ORIGIN}:8443/)`, `${ROOT_WEB_ORIGIN}:8443/`],
  [`[官网](${ROOT_WEB_ORIGIN}@evil.example/)`, `${ROOT_WEB_ORIGIN}@evil.example/`],
  ['![图](http://evil.example/a.png)', 'http://evil.example/a.png'],
  ['[a [b](//evil.example) c](/wiki)', '//evil.example'],
  ['[x](javascript:alert\\(1\\))', 'javascript:alert(1)'],
  ['[x](</wiki/a b>)', '/wiki/a b'],
  ['[x]()', ''],
  ['[x](/wiki', ''],
  ['[x][1]\n\n  [1]: https://evil.example/a "t"', 'https://evil.example/a'],
  ['[断\n行](https://evil.example/b)', 'https://evil.example/b'],
  ['<<https://evil.example/c>', 'https://evil.example/c'],
  ['<b@home> 写信给 <me@evil.example>', 'mailto:me@evil.example'],
  ['见 https://evil.example/d。 <br>', 'https://evil.example/d。'],
  ['\\[x](/wiki) 不是链接，\\\\[y](#top) 是', '#top'],
])('the first link that is not allowed in the inbox message %s', (markdown, rejected) => {
  expect(firstRejectedInboxMarkdownLink(markdown)).toBe(rejected);
});

test('a link target can contain brackets and escaped characters', () => {
  expect(inboxMarkdownLinkTargets('[x](/(main)/a\\)b)')).toEqual(['/(main)/a)b']);
});

test.each<[string, (text: string) => unknown]>([
  ...['[', '[](', '[](<', '<', '<a:', '[x](a', '//!'].map(
    (part) => [part, firstRejectedInboxMarkdownLink] as [string, typeof firstRejectedInboxMarkdownLink],
  ),
  [' ', name],
])('the time to check repeated "%s" only grows in proportion to the text', (part, check) => {
  const shortestTime = (repeats: number) => {
    const text = `${part.repeat(repeats)}x`;
    const times = Array.from({ length: 20 }, () => {
      const startedAt = performance.now();
      check(text);
      return performance.now() - startedAt;
    });
    return Math.min(...times);
  };
  // The first call is a warm-up, in which the compiler optimizes the code.
  shortestTime(4000);
  // For 256 times the length, a time that grows with the square of the length would be 65,536 times as long.
  expect(shortestTime(64_000) / shortestTime(250)).toBeLessThan(20_000);
});

const YOUTUBE = { provider: 'youtube', videoId: 'aB3_-678901', watchUrl: 'https://youtu.be/aB3_-678901' };
const BILIBILI = {
  provider: 'bilibili',
  videoId: 'BV1xx411c7mD',
  watchUrl: 'https://www.bilibili.com/video/BV1xx411c7mD',
};

test.each([
  [YOUTUBE, 'allow'],
  [BILIBILI, 'allow'],
  [{ ...YOUTUBE, watchUrl: `https://youtu.be/${'a'.repeat(240)}` }, 'url-too-long'],
  [{ ...YOUTUBE, watchUrl: 'youtu.be/aB3_-678901' }, 'invalid-url'],
  [{ ...YOUTUBE, watchUrl: 'http://youtu.be/aB3_-678901' }, 'https-required'],
  [{ ...YOUTUBE, watchUrl: 'https://youtu.be@evil.example/aB3_-678901' }, 'userinfo-forbidden'],
  [{ ...YOUTUBE, watchUrl: 'https://youtu.be:8443/aB3_-678901' }, 'port-forbidden'],
  [{ ...YOUTUBE, watchUrl: `${YOUTUBE.watchUrl}#t` }, 'fragment-forbidden'],
  [{ ...YOUTUBE, watchUrl: `${YOUTUBE.watchUrl}?t=9` }, 'query-forbidden'],
  [{ ...YOUTUBE, watchUrl: 'https://YOUTU.be/aB3_-678901' }, 'non-canonical-url'],
  [{ ...YOUTUBE, watchUrl: `${YOUTUBE.watchUrl}/` }, 'identity-mismatch'],
  [{ ...YOUTUBE, watchUrl: BILIBILI.watchUrl }, 'origin-rejected'],
  [{ ...BILIBILI, provider: 'youtube' }, 'identity-mismatch'],
])('watch link %j: %s', (source, verdict) => {
  const decision = validateVideoWatchExternalLink(source);
  expect(decision.kind === 'allow' ? 'allow' : decision.reason).toBe(verdict);
});

test('only the script URL of the requested video is accepted', () => {
  const url = `https://${PUBLIC_FILES_HOST}/tasks/${YOUTUBE.videoId}/script.txt`;
  expect(parseVideoArchiveScriptUrl(url, YOUTUBE.videoId)).toEqual({ url, youtubeVideoId: YOUTUBE.videoId });
  const others = [`${url}/`, `${url}?v=1`, url.replace('txt', 'TXT'), url.replace('//', '//x@')];
  for (const other of others) expect(parseVideoArchiveScriptUrl(other, YOUTUBE.videoId)).toBeNull();
  expect(parseVideoArchiveScriptUrl(url, 'aB3_-678902')).toBeNull();
});
