/*
 * Defines the stored form of a comment and builds the comments that the server starts with. Both
 * new and sample comments are made by createComment, which fills in the defaults. writeRemarks and
 * repliesTo derive authors, times and likes from the index alone, so apart from the random IDs the
 * same input gives the same comments. createSampleComments combines them into a few pages and adds
 * comments by two accounts that can sign in.
 */
import { randomUUID } from 'node:crypto';
import type { Account } from '../../accounts';

const MINUTE_MS = 60_000;

export interface StoredComment {
  id: string;
  /** Key of the page that the comment is about. */
  page: string;
  /** The comment that this one replies to. */
  parentId: string | null;
  /**
   * The name is copied when the comment is made, so a later change of the display name does not
   * reach older comments.
   */
  author: { id: string; displayName: string };
  body: string;
  /**
   * Pending comments are shown to their author alone. Deleted ones are kept for the sake of their
   * replies.
   */
  status: 'visible' | 'pending' | 'deleted';
  createdAt: number;
  /** Likes from users that do not exist on this server. */
  likes: number;
  /** The IDs of the accounts that like it. */
  likedBy: Set<string>;
}

type NewComment = Pick<StoredComment, 'page' | 'author' | 'body' | 'createdAt'> & Partial<StoredComment>;

/**
 * The given fields are spread last and so replace the defaults. Each call makes its own Set, since
 * a shared one would give all comments the same likes.
 */
export const createComment = (comment: NewComment): StoredComment => ({
  id: randomUUID(),
  parentId: null,
  status: 'visible',
  likes: 0,
  likedBy: new Set(),
  ...comment,
});

/** Authors of sample comments. They cannot sign in. */
export const COMMENT_AUTHORS = [
  '小满',
  '北窗',
  'Mira',
  '阿桐',
  '石头记不住',
  '山月',
  '南乔',
  '一颗慢慢长大的柠檬树和它的影子',
  '旧船票',
  '青禾',
  'Joon',
  '听雨的人',
].map((displayName, index) => ({ id: `reader-${index + 1}`, displayName }));

/** Newest first. */
const REMARKS = [
  '刚刚看完，外面正好开始下雪。',
  '最后那一分钟没有说话，反而记得最牢。',
  '今天加班到很晚，回家路上听完的，心里松了一点。',
  '第三遍了，每次停下来的地方都不一样。',
  '想问一下，片头的音乐叫什么名字？',
  '给妈妈也放了，她说比她想的短。',
  '原来不是我一个人会在这个时候发呆。',
  '声音可以再大一点点就好了，戴着耳机也要调到最高。',
  '画面好干净。',
  '以前总觉得“慢下来”是一句空话，今天试了十分钟，好像有点明白了。',
  '学到了，先把水烧上。',
  '😌🍵',
  `我把这一期抄了下来，放在桌上，抄的时候才发现有几句话和我听到的不一样。

听的时候，以为是在说怎样安静；抄完再读，觉得是在说怎样和不安静的自己待在一起。这两件事差得很远。前一件要用力，后一件只要不走开。

过去一年里搬了两次家，换了一次工作，很多晚上都睡不着。有人劝我早点躺下，有人劝我多运动，都有用，也都只管用几天。后来我每天晚上留出一刻钟，什么也不做，就坐在窗边。开始的时候很难熬，手总想去拿手机；到第二个星期，那一刻钟就成了一天里最短的一段。

写这么多，是想谢谢做这个节目的人，也想告诉刚开始的朋友：坐不住是正常的，明天再来就好。`,
  '五分四十秒开始的那一段，可以单独剪出来吗？',
  '这里的评论也很好看。',
  '我家的猫听到铃声就跑过来坐下了。',
  '和去年的那一期连着看，会多看出一层意思。',
  '不太同意中间的说法，不过很高兴有人认真讲这件事。',
  '收藏了，周末再看一遍。',
  '听到“不急”两个字，眼泪就下来了。',
  '请问有没有文字版？',
  '在地铁上看的，坐过了站，也没有生气。',
  '孩子问我为什么画面不动，我说它在等你。',
  '每天睡前一集，已经一个月了。',
  '字幕有一处错别字，“座”应该是“坐”。',
  '喜欢这种不催人的节奏。',
  '朋友推荐来的，谢谢他，也谢谢你们。',
  '我也住在北方，冬天就是这个颜色。',
  '试着把步子放慢了一半，路上的树都认得了。',
  '说得真好，可是做起来好难。',
  '难就先做一分钟。',
  '从第一期追到现在。',
  '希望能多讲讲和家人相处的事。',
  '外婆以前也这样泡茶。',
  '今天是我不喝咖啡的第七天。',
  '那盏灯是在哪里买的？',
  '看完去把窗户打开了。',
  '安静，但是不冷。',
  '下雨天最适合看这个。',
  '有一句没听清：“停下来”后面是什么？',
  '把它设成了闹钟，早上起来没有那么慌了。',
  '考试前一晚看的，睡得很好。',
  '节目很好，要是能再长一点就更好了。',
  '不要再长了，刚刚好。',
  '我把它分享到了家庭群里，爸爸居然点了赞。',
  '想起小时候夏天停电的晚上。',
  '慢慢看，不赶。',
  '第一！',
];

/** Replies to the comment about watching the video three times, oldest first. */
const REPLIES = [
  '我看了四遍，前三遍停在哪里，已经忘了。',
  '我每次都停在下雪那里。',
  '第一遍停在哪里？',
  '我还没有看，先来看评论。',
  '同上。',
  '停在吃饺子那里，然后真的去煮饺子了。',
  '北方人路过，饺子已经下锅。',
  '我们这里吃汤圆，也可以停一停。',
  '你们怎么都有时间看三遍？',
  '少看一遍天气预报，就有了。',
  '像坐船，每次靠的码头都不一样。',
  '刚才数了一下，是五遍。',
  '我这边不下雪，下雨。也行。',
  '不急，慢慢停。',
  '看完了。我停在最后，因为后面没有了。',
  '哈哈哈。',
  '汤圆请给我留一碗。',
  '怎么聊到吃的了。',
  '留了，芝麻的。',
  '第一遍看完，停在他洗笔的地方。',
  '我也喜欢洗笔那一下。',
  '把这一串念给老伴听，她说你们很闲。',
  '第六遍。这次记在纸上了。',
  '谢谢，我也去拿一张纸。',
  '正在画梅花，数来数去只有七十九片。',
  '那你家的春天早到两天。',
  '明年冬至再来这里看看。',
];

/**
 * Starts again from the front when the index passes the end: index 14 in a list of 12 gives
 * element 2. The list must not be empty.
 */
const at = <Value>(list: readonly Value[], index: number) => list[index % list.length] as Value;

/** Sample comments on a page. The first one has the time `newest`, and each further one is older. */
export function writeRemarks(page: string, count: number, newest: number): StoredComment[] {
  // Steps of 5 through 12 authors reach each of them once before one repeats, and the added
  // quotient shifts the next round by one. Index 3, for example, takes author 15 % 12 = 3, is 2 *
  // 9 = 18 minutes older than the newest, and has 111 % 61 = 50 likes.
  return Array.from({ length: count }, (_, index) =>
    createComment({
      page,
      author: at(COMMENT_AUTHORS, index * 5 + Math.floor(index / COMMENT_AUTHORS.length)),
      body: at(REMARKS, index),
      // Minutes apart at first, hours apart at the end.
      createdAt: newest - 2 * index ** 2 * MINUTE_MS,
      likes: (index * 37) % 61,
    }),
  );
}

/** Replies of other users, distributed evenly between the comment and now. */
function repliesTo(parent: StoredComment, bodies: string[], now: number): StoredComment[] {
  // Leaves out the parent's author, so that nobody appears to answer themselves.
  const others = COMMENT_AUTHORS.filter(({ id }) => id !== parent.author.id);
  // Dividing by one more than the number of replies keeps them strictly between the two times. Two
  // replies to a comment from 90 minutes ago are 60 and 30 minutes old.
  return bodies.map((body, index) =>
    createComment({
      page: parent.page,
      parentId: parent.id,
      author: at(others, index * 7 + 3),
      body,
      createdAt: parent.createdAt + ((now - parent.createdAt) * (index + 1)) / (bodies.length + 1),
    }),
  );
}

/** The comments that exist when the server starts. */
export function createSampleComments(
  { lin, zhou }: Record<'lin' | 'zhou', Account>,
  now: number,
): StoredComment[] {
  // Takes just the ID and the name, because toPublic sends the author object to clients as it is.
  const signed = ({ id, preferences }: Account) => ({ id, displayName: preferences.displayName ?? '' });
  const comments = writeRemarks('archive:caomu-00048', REMARKS.length, now - 20_000);
  // Picks remarks by position: the first is about snow and the fourth about watching three times,
  // and their replies refer to that. Reordering REMARKS would put these replies under the wrong
  // comments.
  const [first, , , asked] = comments as [StoredComment, StoredComment, StoredComment, StoredComment];
  const quiet = writeRemarks('archive:q7Rivr-Dusk', 3, now - 3 * 60 * MINUTE_MS);
  const onTea = writeRemarks('wiki:pao-cha', 5, now - 26 * 60 * MINUTE_MS);
  const ofLin = createComment({
    page: asked.page,
    author: signed(lin),
    body: '昨天去河边走了一圈，比想的冷，也比想的亮。',
    createdAt: now - 50 * MINUTE_MS,
    likes: 45,
  });
  // Remarks have at most 60 likes, so with 70 this comment leads its page when sorted by likes.
  const ofZhou = createComment({
    page: asked.page,
    author: signed(zhou),
    body: '在路上看的，信号不好，停在那一幕很久，倒也正好。',
    createdAt: now - 75 * MINUTE_MS,
    likes: 70,
  });
  // Gets two replies below, without which listPublicComments would leave it out.
  const deleted = createComment({
    page: asked.page,
    author: at(COMMENT_AUTHORS, 4),
    body: '',
    status: 'deleted',
    createdAt: now - 90 * MINUTE_MS,
  });
  return [
    ...comments,
    ofLin,
    ofZhou,
    deleted,
    ...repliesTo(asked, REPLIES, now),
    ...repliesTo(first, ['我这里还没有下，去窗口等了。'], now),
    ...repliesTo(deleted, ['怎么删了？我刚想说同意。', '我没有看见，也同意。'], now),
    createComment({
      page: ofLin.page,
      parentId: ofLin.id,
      author: signed(zhou),
      body: '下次叫上我。',
      createdAt: now - 40 * MINUTE_MS,
    }),
    ...quiet,
    ...onTea,
  ];
}
