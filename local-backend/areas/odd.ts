/*
 * Offers a single control and no operations. The control writes directly into the stores of other
 * areas: accounts, messages, comments, assistant conversations and videos. The constants at the
 * top are shared between them, so the same difficult text appears as a message, in a comment and
 * in a question to the assistant.
 */
import type { Playlist } from '@/core/contract/playlists';
import { createAccount, findSampleUser } from '../accounts';
import { defineArea } from '../area';
import type { State } from '../state';
import { mediaFile } from '../staticFiles';
import { conversations } from './assistant/conversations';
import { answered, asked } from './assistant/sampleConversations';
import { comments } from './engagement/commentArea';
import { createComment } from './engagement/sampleComments';
import { messaging } from './messaging/state';
import { publishVideos, type SampleVideo, videoFileUrl } from './videoArchive';
import { archive } from './videos';

const MINUTE_MS = 60_000;
const PORTRAIT_ID = 'odd-upright';

/**
 * The emoji at the end is one visible sign made of several joined code points, so cutting the name
 * by index can split it.
 */
const LONG_NAME = '一个名字特别特别长而且中间没有任何停顿所以怎么也放不下的人👨‍👩‍👧‍👦';
/**
 * 188 characters without a space, so a line can't wrap at a word boundary.
 */
const LONG_WORD = 'https://example.org/'.concat('very-long-word'.repeat(12));

/**
 * The position of a text decides its sender and its time in the conversation below. The cases
 * include direction marks, an invisible space, markup that is meant as plain text, many empty
 * lines, trailing wide spaces and joined emoji.
 */
const TEXTS = [
  '\u202eضبط \u200bاللغة\u202c 和 русский，还有 ไทย',
  LONG_WORD,
  '<b>不是粗体</b> &amp; <script>alert(1)</script>',
  '第一行\n\n\n\n\n第六行　　　　',
  '👨‍👩‍👧‍👦🏴󠁧󠁢󠁥󠁮󠁧󠁿',
];

/**
 * Mixes Markdown with text that only resembles it: comparison signs that look like tags, asterisks
 * as multiplication, and a year at the start of a line that looks like a list number. Backslashes
 * are doubled because this is a template literal.
 */
const ANSWER = `# 价目表

价格：<100 元的便宜，>500 元的贵；2*3*4=24，user_name 是 \`Array<string>\`。

1. 先烧水
- 不要烧开
2. 再放茶
- 三克
3. 等一会儿

1998. 那一年

\`\`\`html
<p class="a">2 < 3 && 4 > 1</p>
\`\`\`

**总价**=单价*数量*折扣，\\*不含运费\\*。<br>${LONG_WORD}`;

const TITLES = [
  ` \n${'没有停顿的标题'.repeat(12)}`,
  'Supercalifragilisticexpialidocious'.repeat(3),
  '\u202e倒过来\u202c的　标题 🌧️\n第二行',
];

function addSeries(state: State): void {
  const { videos, playlists } = archive(state);
  const series: Playlist = {
    id: 90,
    roleIndex: 90,
    nameZh: `  ${'怎么也念不完的合集名称'.repeat(4)}\n`,
    nameEn: '',
    isSerial: true,
    colorToken: 'cold-blue',
    color: '#78dedc',
  };
  // Any playable video serves as the template for fields not set below. Without one, nothing is
  // added, not even the series.
  const sample = videos.find(({ content, item }) => content && item.links.video);
  if (!sample) return;
  const { id, nameZh, color, isSerial } = series;
  // The index makes the IDs and dates distinct. It fills the last digit of the day, so there is
  // room for ten titles. The third episode gets the number 1234 to test a wide one.
  const odd = TITLES.map((title, index) => ({
    ...sample,
    youtubeVideoId: `odd-000000${index}`,
    item: {
      ...sample.item,
      id: 90_001 + index,
      title,
      youtubeVideoId: `odd-000000${index}`,
      links: { ...sample.item.links, video: videoFileUrl(`odd-000000${index}`), script: null },
      playlist: { id, nameZh, color, isSerial },
      episodeNumber: index === 2 ? 1234 : index + 1,
      // The date in China differs from the one in UTC.
      publishedAt: `2026-07-1${index}T23:00:00Z`,
    },
  }));
  // Has its own file and no captions, unlike the copies above, which keep the clip of the
  // template.
  const portrait: SampleVideo = {
    ...sample,
    youtubeVideoId: PORTRAIT_ID,
    clip: 'lanterns',
    content: mediaFile('upright.mp4'),
    captionLanguages: [],
    item: {
      ...sample.item,
      id: 90_010,
      title: '竖着拍的灯笼',
      youtubeVideoId: PORTRAIT_ID,
      links: { ...sample.item.links, video: videoFileUrl(PORTRAIT_ID), script: null },
      playlist: { id, nameZh, color, isSerial },
      episodeNumber: 4,
      publishedAt: '2026-07-13T23:00:00Z',
    },
  };
  playlists.push(series);
  videos.push(...publishVideos(state.staticFiles, [...odd, portrait]));
  // Sorts in place, newest first, since the new videos were appended at the end regardless of
  // their dates.
  videos.sort((a, b) => Date.parse(b.item.publishedAt) - Date.parse(a.item.publishedAt));
}

export const oddArea = defineArea({
  handlers: {},
  controls: {
    /**
     * Adds content with the irregularities of real texts, such as very long names and stray spaces: a user, a series, a
     * comment, and two conversations of the sample user 林间.
     */
    addOddContent(state): void {
      const lin = findSampleUser(state.accounts, 'lin').id;
      const now = state.now();
      const user = createAccount(
        {
          email: 'odd@people.example',
          preferences: { displayName: `\u200b ${LONG_NAME}\n` },
          profile: { uniqueId: 'odd_person' },
        },
        now,
      );
      state.accounts.set(user.id, user);
      const store = messaging(state);
      const conversation = store.startConversation([lin, user.id]);
      for (const [index, text] of TEXTS.entries()) {
        // With five texts, the first is five minutes old and the last one minute, so none lies in
        // the future. The new user sends the first, third and fifth, the sample user the others.
        const createdAt = now - (TEXTS.length - index) * MINUTE_MS;
        store.addMessage(conversation, index % 2 ? lin : user.id, { text, createdAt });
      }

      const comment = createComment({
        page: 'archive:caomu-00048',
        author: { id: user.id, displayName: LONG_NAME },
        body: TEXTS.join('\n'),
        createdAt: now - MINUTE_MS,
      });
      comments(state).all.set(comment.id, comment);

      const id = 'odd-answers';
      conversations(state).set(id, {
        id,
        ownerId: lin,
        title: ` ${LONG_WORD}\n`,
        personaSlug: null,
        isPinned: false,
        messages: [asked(TEXTS.join('\n')), answered(ANSWER)].map((message, place) => ({
          ...message,
          id: `${id}-${place + 1}`,
        })),
        asked: new Set(),
        lastMessageAt: now,
        updatedAt: now,
      });
      addSeries(state);
    },
  },
});
