/** `at` is the second at which the caption appears. */
type Caption = [at: number, zh: string, en: string];

/** Captions of the sample clips in media/, by file name. */
export const CLIP_CAPTIONS = {
  dawn: [],
  sunrise: [
    [
      2,
      '天还没有亮。我们坐在山的对面，等它。',
      'It is not light yet. We sit across from the hills and wait.',
    ],
    [
      11,
      '先找到自己的呼吸，不用改它，知道它在就可以。',
      'Find your breath. Leave it as it is; knowing that it is there will do.',
    ],
    [
      20,
      '星星一颗一颗地不见了。\n它们没有走，是天变亮了。',
      'One by one the stars are gone.\nThey have not left; the sky has grown bright.',
    ],
    [30, '最远的那一道山，颜色最浅。', 'The farthest hill is the palest.'],
    [40, '山后面亮了一小块，你看见了吗？', 'There is a small light behind the hill. Do you see it?'],
    [
      49,
      '出来了。每天都出来，每天还是想看。',
      'There it is. It comes every day, and every day one wants to look.',
    ],
    [
      59,
      '吸气的时候，看近的山；呼气的时候，看远的山。',
      'Breathe in with the near hills, breathe out with the far ones.',
    ],
    [
      70,
      '心里有事也没有关系，让它坐在旁边，一起看。',
      'If something is on your mind, let it sit down beside you and look too.',
    ],
    [80, '云是粉色的，这个颜色只有几分钟。', 'The clouds are pink. They will be for a few minutes only.'],
    [
      91,
      '现在什么都看得清楚了，树、路，还有路上早起的人。',
      'Now everything is clear: the trees, the road, the people who are up early.',
    ],
    [102, '最后再呼吸三次，不数也可以。', 'Three more breaths. You need not count them.'],
    [112, '早上好。今天开始了。', 'Good morning. The day has begun.'],
  ],
  lake: [
    [
      1,
      '太阳还有一点点高，湖水已经先变成了橙色。',
      'The sun is still up, but the lake has already turned orange.',
    ],
    [8, '先不说话，听一听水。', 'No words for a moment. Listen to the water.'],
    [
      15,
      '它现在碰到山了。\n你看，它落得一点也不着急。',
      'Now it touches the hill.\nSee how little it hurries.',
    ],
    [22, '<v 明远>天边还红着，山先黑了。</v>', '<i>The sky is still red; the hills are dark first.</i>'],
    [
      30,
      '白天没有做完的事，就放在岸上，明天还在。',
      'What the day left undone can stay on the shore. It will be there tomorrow.',
    ],
    [
      37,
      '水变蓝了。今天到这里，慢慢走回去吧。',
      'The water is blue. That is all for today. Walk home slowly.',
    ],
  ],
  rain: [
    [1, '雨点先停一停，再往下走。', 'A drop waits a little, and then it runs.'],
    [8, '窗外的灯都化开了，不用看清楚。', 'The lights outside have melted. No need to see them clearly.'],
    [16, '今天没有急事。听完这一阵再说。', 'Nothing is urgent today. Let us hear this shower out first.'],
  ],
  candle: [
    [1, '点一支就够亮了，三支是为了好看。', 'One is bright enough. Three are for the pleasure.'],
    [8, '火苗自己会站稳，手不用去扶。', 'The flame steadies itself. It needs no hand.'],
    [15, '看着它，让眼睛也暖一暖。', 'Look at it, and let your eyes grow warm too.'],
  ],
  snow: [
    [1, '雪落下来，一点声音也没有。', 'The snow comes down without a sound.'],
    [8, '小屋的灯还亮着，有人在等水开。', 'The hut is lit. Somebody is waiting for the water to boil.'],
    [16, '最长的夜晚，也就是这么长。', 'The longest night is only this long.'],
  ],
  sea: [
    [1, '浪来的时候，不用去迎它。', 'When a wave comes, you need not go to meet it.'],
    [9, '它会自己到，也会自己回去。', 'It arrives by itself, and by itself it goes.'],
    [
      17,
      '太阳在水上铺了一条路，谁都可以看着走。',
      'The sun has laid a path on the water, for anyone to follow.',
    ],
  ],
  lanterns: [
    [1, '放手以前，先想好一句话。', 'Before you let go, think of one sentence.'],
    [8, '它升得很慢，正好够你把话说完。', 'It rises slowly, just long enough for you to finish.'],
    [16, '水里也有一盏，往相反的方向去。', 'There is another one in the water, and it goes the other way.'],
  ],
  blossom: [
    [1, '花开的时候没有通知谁。', 'The blossoms told nobody that they would open.'],
    [8, '风来一次，它就松开几片。', 'With each wind they let a few petals go.'],
    [15, '落下来的，也还是花。', 'What has fallen is a blossom still.'],
  ],
  tea: [
    [1, '先看热气，再喝茶。', 'First watch the steam, then drink the tea.'],
    [8, '它往哪边走，杯子并不知道。', 'Where it goes, the cup does not know.'],
    [15, '现在可以端起来了，小心烫。', 'Now you can lift it. Careful, it is hot.'],
  ],
  bamboo: [
    [1, '风一来，竹子就让一让。', 'When the wind comes, bamboo gives way a little.'],
    [8, '让过以后，它还站在原来的地方。', 'And then it stands where it stood before.'],
    [15, '一节一节地长，中间都是空的。', 'It grows joint by joint, and is empty in between.'],
  ],
  meadow: [
    [1, '麦子弯着腰，不是因为累。', 'The wheat is bent, and not because it is tired.'],
    [
      9,
      '那棵树在地里站了很多年，谁走过都歇一会儿。',
      'The tree has stood here for years. All who pass rest a while.',
    ],
    [17, '等一等，风会从左边过来。', 'Wait. The wind will come from the left.'],
  ],
  stars: [
    [1, '把灯关小一点，天上的就多一点。', 'Turn the lamp down, and there are more of them up there.'],
    [9, '刚才那一颗，你许愿了吗？', 'That one just now: did you make a wish?'],
    [17, '天在转，转得很慢，我们也在上面。', 'The sky is turning slowly, and we turn with it.'],
  ],
  pond: [
    [1, '鱼从叶子下面过去，没有碰到叶子。', 'The fish passes under the leaf and does not touch it.'],
    [9, '水面上的圈，一个等一个。', 'The rings on the water wait for one another.'],
    [17, '池子不大，够它们游一下午。', 'It is a small pond, and enough for an afternoon of swimming.'],
  ],
  dunes: [
    [
      1,
      '前面那一只认识路，后面的认识前面那一只。',
      'The first one knows the way. The others know the first one.',
    ],
    [9, '脚印留不到晚上，路还是在。', 'The tracks will not last until evening. The way will.'],
    [17, '再翻过一道沙梁，就看得见城墙了。', 'One more ridge, and we shall see the city walls.'],
  ],
  boat: [
    [1, '船走得不快，山也就不急着过去。', 'The boat is slow, and so the hills are in no hurry.'],
    [9, '雾里还有一层山，等一下才看得见。', 'There is another hill in the mist. It takes a moment to see.'],
    [17, '划一下，停一下，水会帮忙。', 'One stroke, one rest. The water helps.'],
  ],
  autumn: [
    [1, '每一片落下来的样子都不同。', 'No two of them fall in the same way.'],
    [8, '踩上去的声音，是秋天说的话。', 'The sound under your feet is what autumn has to say.'],
    [15, '树没有少什么，它在准备明年。', 'The tree has lost nothing. It is getting ready for next year.'],
  ],
  fireflies: [
    [1, '别开手电，等眼睛习惯。', 'No torch, please. Give your eyes a moment.'],
    [8, '它亮一下，是在问；另一只亮一下，是在答。', 'One lights up to ask, and another lights up to answer.'],
    [17, '数到第十只，就忘了数到几。', 'At the tenth one forgets how far one has counted.'],
  ],
  kite: [
    [1, '线松一点，它反而飞得稳。', 'With a looser line it flies more steadily.'],
    [8, '云走云的，它走它的。', 'The clouds go their way, and the kite goes its own.'],
    [15, '收线的时候也慢慢来，天还早。', 'Take your time when you bring it in. It is still early.'],
  ],
} satisfies Record<string, Caption[]>;

/**
 * The union of the file names above, such as 'dawn' or 'sunrise'. It stays this exact because the
 * table is checked with satisfies; a type annotation of Record<string, Caption[]> would widen the
 * keys to string. A clip that is added to the table is therefore accepted by captionFile at once,
 * and a misspelled literal name fails to compile.
 */
export type Clip = keyof typeof CLIP_CAPTIONS;

/** The shortest time between two captions. Each one ends half a second earlier. */
const CAPTION_INTERVAL_SEC = 7;

/**
 * Formats seconds as a WebVTT time by cutting minutes, seconds and milliseconds out of an ISO
 * date: 70.5 becomes 1970-01-01T00:01:10.500Z, and then 00:01:10.500. ISO strings are in UTC, so
 * the local time zone has no influence. The hour is fixed at 00, so the result holds only below
 * 3600 seconds, where the minutes would start again at 0. The latest caption above begins at 112.
 */
const timestamp = (sec: number) => `00:${new Date(sec * 1000).toISOString().slice(14, 23)}`;

/**
 * Builds the text of a WebVTT file for one clip. English is chosen only by exactly 'en'; any other
 * language string, 'en-US' included, gives the Chinese text. A clip without captions, such as
 * dawn, still gives a valid file that consists of the header alone.
 */
export function captionFile(clip: Clip, language: string): string {
  // Cues keep the order of the table. WebVTT expects start times that do not go backwards, so the
  // entries of a clip must be listed by time. Both languages share these times.
  const cues = CLIP_CAPTIONS[clip].map(([at, zh, en]) => {
    // A caption stays for 6.5 seconds: one at second 1 ends at 7.5, half a second before a next
    // one at 8. If the next one comes later, the screen is empty in between, as in sunrise, where
    // the first ends at 8.5 and the second starts at 11. Entries less than 6.5 seconds apart would
    // be shown at the same time. The alignment is a cue setting and has to stand on the same line
    // as the times.
    const times = `${timestamp(at)} --> ${timestamp(at + CAPTION_INTERVAL_SEC - 0.5)} align:center`;
    // The text is inserted as it is. A line break in a caption starts a second line of the same
    // cue, and tags such as <i> or <v> reach the player as WebVTT markup. A caption must not
    // contain an empty line, because that would end the cue early, and a literal < or & would have
    // to be escaped.
    return `${times}\n${language === 'en' ? en : zh}\n`;
  });
  // The header and each cue already end with a line break, and join adds another between them.
  // This gives the empty line that WebVTT requires after the header and that separates one cue
  // from the next.
  return ['WEBVTT\n', ...cues].join('\n');
}
