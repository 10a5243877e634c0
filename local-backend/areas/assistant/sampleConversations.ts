/*
 * Holds the conversations that sample users start with, built from a few small helpers. `asked`
 * and `answered` make single messages, and `exchange` pairs a question with the text that
 * `answerTo` gives for it, the source that `streamReply` also uses. All of this runs once, when
 * the module loads, so the lists are plain shared data. Between them the entries cover a long
 * history, attachments, absent and blank titles, absent personas and an empty conversation.
 */
import type { AiMessage } from '@/core/contract/records/assistant';
import { answerTo } from './answers';

/**
 * The messages have no IDs here, so code that stores a sample has to assign them.
 */
type Sample = {
  id: string;
  /**
   * Null and a title of spaces both occur below, so a reader of this field has to handle the two.
   */
  title: string | null;
  /**
   * Refers to a preset persona by its slug. Renaming a preset means changing it here too.
   */
  personaSlug: string | null;
  isPinned?: boolean;
  /** Oldest first. */
  messages: Omit<AiMessage, 'id'>[];
};

/**
 * The conversation with this ID has 60 days of two messages, 120 in all.
 */
const HUNDRED_DAYS_ID = 'one-line-a-day';
/** The conversation with attachments in every state. */
const FILES_ID = 'old-papers';

/**
 * Takes bare attachment IDs and wraps each in an object. The credits are null because the cost is
 * recorded on the answer.
 */
export const asked = (content: string, attachments: string[] = []): Sample['messages'][number] => ({
  role: 'user',
  content,
  creditsConsumed: null,
  ragSources: [],
  attachments: attachments.map((id) => ({ id })),
});
/**
 * `more` is spread last, so it replaces the defaults: `{ creditsConsumed: 0 }` turns the usual 8
 * into a free answer.
 */
export const answered = (content: string, more: Partial<AiMessage> = {}): Sample['messages'][number] => ({
  role: 'assistant',
  content,
  creditsConsumed: 8,
  ragSources: [],
  attachments: [],
  ...more,
});
/**
 * Returns the question before the answer, which keeps `messages` oldest first. `more` applies to
 * the answer alone.
 */
const exchange = (question: string, attachments?: string[], more?: Partial<AiMessage>) => [
  asked(question, attachments),
  answered(answerTo(question).join(''), more),
];

/**
 * 11 lines against 7 remarks: the two lengths share no factor, so a pair of line and remark would
 * first recur after 77 days, beyond the 60 generated. Adding or removing entries can change that.
 */
const LINES = [
  '早上醒得早，没有看手机。',
  '走路去上班，多花了十二分钟。',
  '中午一个人吃饭，吃得很慢。',
  '今天没写成，只写了日期。',
  '和妈妈打了电话，她在晒萝卜干。',
  '下雨，坐在窗边听了一会儿。',
  '跟同事说了一句重话，晚上还在想。',
  '把抽屉倒空，留下了三样东西。',
  '十点半就睡了。',
  '泡茶时水太烫，杯子握不住，只好等。',
  '看见第一朵梅花，在停车场旁边。',
];
const REMARKS = [
  '记下了。明天还是一行。',
  '这一行很好，不用再加什么。',
  '**等**也算做了一件事。',
  '写不出来的日子也算一天，日期就是那一行。',
  '如果愿意，明天可以只写一种声音。',
  '读到了。今天先到这里。',
  '你已经连着写了这些天。想回头看的时候，从最短的那一行看起：\n\n- 它写的是什么天气\n- 那天你在等什么',
];
const hundredDays = Array.from({ length: 60 }, (_, day) => [
  asked(`第 ${day + 1} 天。${LINES[day % LINES.length]}`),
  answered(REMARKS[day % REMARKS.length] as string, { creditsConsumed: 1 }),
]).flat();

/**
 * `recipe-1` is attached to two messages on purpose of the data: the same file can belong to
 * several, so 10 references name 9 different files.
 */
const files = [
  asked('这是外婆留下的几页菜谱，能帮我认一认字吗？', ['recipe-1', 'recipe-2', 'letter']),
  answered('前两页已经收到。字迹有些淡，读出来之前，请先在附件里确认要不要识别。'),
  asked('还有几样，一起放在这里。', ['recipe-1', 'photo', 'ledger', 'lost']),
  answered('好，不着急。读完一页，我就整理一页。', { creditsConsumed: 0 }),
  asked('最后是整本的。', ['whole-book', 'map', 'envelope']),
  answered('整本要读很久，先看看估价再决定。', { creditsConsumed: 1 }),
];

/** Enough conversations for a second page of the list. */
const EVERYDAY: [title: string, personaSlug: string | null, question: string][] = [
  ['怎么跟自己说“今天够了”', 'tea-table', '怎么跟自己说今天够了？'],
  ['阳台上能种什么', 'jinglan', '朝北的阳台能种点什么？'],
  ['找那期讲桥的节目', 'archive-guide', '有一期讲到一座桥，是哪一期？'],
  ['给女儿讲月亮', 'jinglan', '怎么给四岁的孩子讲月亮为什么会变？'],
  ['周末去哪里走走', 'jinglan', '只有半天，去哪里走走好？'],
  ['一封没有寄出的信', 'letters-to-the-night', '第二封信为什么没有寄出去？'],
  ['第一次坐禅', 'old-texts', '坐下来脑子更吵了，正常吗？'],
  ['冬天的汤', 'jinglan', '天冷了，一个人煮什么汤不麻烦？'],
  ['换季收衣服', 'jinglan', '衣服越收越多，从哪里开始？'],
  ['写给退休的老师', 'tea-table', '给老师写几句话，怎么开头？'],
  ['听不见闹钟', 'jinglan', '早上听不见闹钟怎么办？'],
  ['水开的三种声音', 'jinglan', '水开以前为什么会安静一下？'],
  ['“柔弱”是什么意思', 'old-texts', '书里说的柔弱，是软弱吗？'],
  ['邻居的钢琴', 'tea-table', '楼上每天弹同一首曲子，我该说吗？'],
  ['慢跑还是快走', 'jinglan', '膝盖不太好，慢跑还是快走？'],
  ['给旧照片写说明', 'jinglan', '一百多张旧照片，怎么写说明？'],
  ['搬家前一晚', 'tea-table', '明天搬家，今晚睡不着。'],
  ['关于等待的三期节目', 'archive-guide', '有哪几期讲过等待？'],
  ['少看一点新闻', 'jinglan', '怎么少看一点新闻？'],
];

/** Newest first. */
export const LINS_CONVERSATIONS: Sample[] = [
  { id: HUNDRED_DAYS_ID, title: '每天一行', personaSlug: 'tea-table', isPinned: true, messages: hundredDays },
  {
    id: 'quiet-evenings',
    title: '给晚上留一段空白',
    personaSlug: 'jinglan',
    messages: exchange('晚上总是静不下来，怎么办？今晚做了什么，我写在纸上了。', ['tonight'], {
      ragSources: [
        { title: '等水开', url: null, corpusSlug: 'archive' },
        { title: '一篇关于夜晚的文章', url: 'https://elsewhere.example/evening', corpusSlug: null },
      ],
    }),
  },
  { id: FILES_ID, title: '外婆的菜谱', personaSlug: 'jinglan', messages: files },
  {
    id: 'only-a-persona',
    title: null,
    personaSlug: 'old-texts',
    messages: exchange('“知止”的止，是停下吗？'),
  },
  { id: 'nobody-named', title: null, personaSlug: null, messages: exchange('随便聊聊。') },
  { id: 'no-persona', title: '很久以前的对话', personaSlug: null, messages: exchange('你还在吗？') },
  { id: 'not-begun', title: '  ', personaSlug: 'letters-to-the-night', messages: [] },
  {
    id: 'long-title',
    title: '如果一个人在河边走了一整年，每天只走同一段路，他会看见什么，又会错过什么',
    personaSlug: 'jinglan',
    messages: exchange('每天走同一段路，会看见什么？'),
  },
  ...EVERYDAY.map(([title, personaSlug, question], index) => ({
    id: `everyday-${index + 1}`,
    title,
    personaSlug,
    messages: exchange(question),
  })),
];

export const ZHOUS_CONVERSATIONS: Sample[] = [
  {
    id: 'zhou-walks',
    title: '走路时想到的',
    personaSlug: 'jinglan',
    messages: exchange('走路时想到的事，怎么记？'),
  },
];

/** Conversations of a user without credits. */
export const SUS_CONVERSATIONS: Sample[] = [
  { id: 'su-saving', title: '省着用', personaSlug: 'jinglan', messages: exchange('怎么把话说短一点？') },
];
