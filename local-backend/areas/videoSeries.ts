/*
 * Holds the sample series as data and turns each one into episodes with a number, a video ID, a
 * publication time and an access level. Only the title and the clip are written down for a video;
 * the rest follows from its position and from the code, start and interval of its series. The
 * transcripts and the video archive both call episodesOf on the same list, so they get the same
 * IDs. Inserting a video therefore shifts the number, ID and time of those after it.
 */
import type { Clip } from '../captions';

type TitledClip = [title: string, clip: Clip];

/** A series, with its videos in the order of publication. */
export interface SampleSeries {
  /**
   * Also the playlist of the series. The archive computes item IDs as id * 100 + number, so
   * episode 2 of series 6 is item 602. With more than 100 videos, a series would run into the
   * items of the next one.
   */
  id: number;
  /** Start of the IDs of its videos. */
  code: string;
  /**
   * Publication time of the first video. The times of the others are counted from it, and the
   * index 0 makes the first episode fall exactly on it.
   */
  first: string;
  /**
   * May be a fraction. The 24 solar terms use 15.22, which makes 365.28 days for a full round, so
   * each term returns at about the same time of the next year.
   */
  everyDays: number;
  /** Number of the first video that only members can watch. */
  membersFrom?: number;
  videos: TitledClip[];
}

/** The solar terms, each with its video of 2025 and of 2026. */
const SOLAR_TERMS = [
  ['小寒', ['腊梅先开口', 'blossom'], ['窗花是怎么长出来的', 'snow']],
  ['大寒', ['最冷的一天喝什么', 'tea'], ['冻住的水缸', 'snow']],
  ['立春', ['土里的第一声响', 'meadow'], ['柳条软了', 'bamboo']],
  ['雨水', ['屋檐下放一只盆', 'rain'], ['草色要远远地看', 'meadow']],
  ['惊蛰', ['谁被雷叫醒了', 'rain'], ['桃树下的蚂蚁', 'blossom']],
  ['春分', ['把鸡蛋竖起来', 'kite'], ['一天切成两半', 'sunrise']],
  ['清明', ['青团是什么草做的', 'bamboo'], ['风筝线断了以后', 'kite']],
  ['谷雨', ['牡丹不着急', 'blossom'], ['采茶人的手指', 'tea']],
  ['立夏', ['称一称有多重', 'kite'], ['第一只蝉在试音', 'fireflies']],
  ['小满', ['麦子还差一点', 'meadow'], ['不求大满', 'pond']],
  ['芒种', ['一边收，一边种', 'meadow'], ['梅子黄的时候', 'rain']],
  ['夏至', ['影子最短的中午', 'sunrise'], ['一碗凉面', 'pond']],
  ['小暑', ['萤火虫的灯', 'fireflies'], ['荷叶接住的雨', 'pond']],
  ['大暑', ['树荫是有形状的', 'bamboo'], ['西瓜地的夜班', 'stars']],
  ['立秋', ['第一片叶子落在谁家', 'autumn'], ['咬一口秋天', 'lake']],
  ['处暑', ['热气怎样退场', 'dunes'], ['鸭子先知道', 'pond']],
  ['白露', ['草尖上的早晨', 'meadow'], ['燕子收拾行李', 'lake']],
  ['秋分', ['桂花香能走多远', 'lanterns'], ['月亮爬得慢', 'sea']],
  ['寒露', ['菊花的脾气', 'autumn'], ['大雁认路', 'boat']],
  ['霜降', ['柿子为什么变甜', 'autumn'], ['给树干刷白', 'dunes']],
  ['立冬', ['白菜进屋', 'candle'], ['把窗户缝补好', 'rain']],
  ['小雪', ['没有雪的小雪', 'sea'], ['腌菜缸上的石头', 'tea']],
  ['大雪', ['听得见的安静', 'snow'], ['脚印会讲故事', 'stars']],
  ['冬至', ['最长的夜晚讲什么', 'candle'], ['从今天起，白天长一点', 'snow']],
] as const;

/**
 * Series 3 shares its playlist with the transcribed videos, which the archive numbers from 11. It
 * has room for ten videos before two items would get the same ID. The titles of series also matter
 * to the transcripts, which find their text by the beginning of the title.
 */
export const SAMPLE_SERIES: SampleSeries[] = [
  {
    id: 1,
    code: 'dawen',
    first: '2026-01-10T12:00:00Z',
    everyDays: 30,
    videos: [
      ['睡不着的时候，要不要看时间', 'stars'],
      ['一个人吃饭，会不会太安静', 'candle'],
      ['生气的时候，先做哪一件事', 'sea'],
      ['怎样拒绝一个好朋友', 'tea'],
      ['总是拖到最后一天，怎么办', 'sunrise'],
      ['孩子问我，人为什么会死', 'autumn'],
      ['工作换了三次，是不是我不对', 'boat'],
      ['父母老了，我能做什么', 'meadow'],
      ['晚上把手机放在哪个房间', 'fireflies'],
      ['想哭的时候，可以哭多久', 'rain'],
      ['坚持不下去的习惯，还要坚持吗', 'bamboo'],
      ['一年快过完了，好像什么都没做成', 'lanterns'],
    ],
  },
  {
    id: 2,
    code: 'jingzuo',
    first: '2026-05-03T23:00:00Z',
    everyDays: 14,
    videos: [
      ['椅子、垫子，还是地板', 'bamboo'],
      ['手放在哪里', 'pond'],
      ['背不用挺得那么直', 'meadow'],
      ['腿麻了就动一动', 'kite'],
      ['只坐五分钟', 'candle'],
      ['起身也是一部分', 'sunrise'],
    ],
  },
  {
    id: 3,
    code: 'shanju',
    first: '2026-05-24T09:30:00Z',
    everyDays: 45,
    videos: [
      ['雾散以前不出门', 'boat'],
      ['替邻居看一天羊', 'kite'],
      ['停电的晚上', 'candle'],
      ['水缸里的月亮', 'stars'],
    ],
  },
  {
    id: 4,
    code: 'xidu',
    first: '2026-03-05T10:00:00Z',
    everyDays: 40,
    membersFrom: 3,
    videos: [
      ['《论语》的第一句话，为什么是高兴', 'blossom'],
      ['《道德经》里的水往哪里流', 'lake'],
      ['《诗经》里的人在采什么', 'pond'],
      ['《庄子》的大鱼有多大', 'sea'],
      ['《世说新语》：雪夜坐船去看朋友', 'snow'],
      ['《菜根谭》就着白粥读', 'tea'],
    ],
  },
  {
    id: 5,
    code: 'huxi',
    first: '2026-08-15T13:30:00Z',
    everyDays: 10,
    membersFrom: 4,
    videos: [
      ['找到自己的呼吸', 'sunrise'],
      ['吸气从哪里开始', 'sea'],
      ['呼气比吸气慢一点', 'lake'],
      ['数到十，再从一数起', 'pond'],
      ['肚子、胸口和肩膀', 'meadow'],
      ['走路时的呼吸', 'autumn'],
      ['上楼时的呼吸', 'bamboo'],
      ['紧张以前的三口气', 'rain'],
      ['生气的时候，气在哪里', 'candle'],
      ['睡前的呼吸', 'stars'],
      ['忘记呼吸', 'kite'],
      ['和一个人一起呼吸', 'lanterns'],
    ],
  },
  {
    id: 6,
    code: 'yuyan',
    first: '2026-02-08T11:00:00Z',
    everyDays: 7,
    videos: [
      ['守株待兔：兔子没有再来的那些天', 'meadow'],
      ['刻舟求剑：船走了，记号还在', 'boat'],
      ['掩耳盗铃：听不见的是谁', 'lanterns'],
      ['画蛇添足：那杯酒后来给了谁', 'tea'],
      ['亡羊补牢：补的是哪一块木板', 'snow'],
      ['井底之蛙：它为什么不想出来', 'pond'],
      ['愚公移山：山那边的人怎么看', 'sunrise'],
      ['杞人忧天：天塌下来以前先吃饭', 'stars'],
      ['叶公好龙：真的来了怎么办', 'rain'],
      ['狐假虎威：走在后面的老虎', 'bamboo'],
      ['买椟还珠：盒子也许真的很好看', 'candle'],
      ['郑人买履：脚就在自己腿上', 'autumn'],
      ['揠苗助长：一个太着急的下午', 'meadow'],
      ['滥竽充数：三百人里的第三百个', 'lanterns'],
      ['自相矛盾：卖东西的人停了一下', 'tea'],
      ['鹬蚌相争：渔夫什么也没做', 'boat'],
      ['塞翁失马：邻居来了四次', 'dunes'],
      ['庖丁解牛：十九年不换的刀', 'bamboo'],
      ['东施效颦：她本来走得很好', 'blossom'],
      ['邯郸学步：爬着回家的人', 'autumn'],
      ['朝三暮四：猴子算错了吗', 'kite'],
      ['惊弓之鸟：弓上没有箭', 'lake'],
      ['南辕北辙：车夫的手艺太好', 'dunes'],
      ['高山流水：只有一个听众的琴', 'boat'],
      ['精卫填海：海没有生气', 'sea'],
      ['夸父追日：手杖变成了桃林', 'blossom'],
      ['纪昌学射：先学会不眨眼', 'fireflies'],
      ['两小儿辩日：孔子说不知道', 'sunrise'],
      ['望洋兴叹：河伯第一次到海边', 'sea'],
      ['对牛弹琴：牛喜欢听什么', 'meadow'],
      ['疑邻盗斧：斧子找到以后', 'autumn'],
      ['黔之驴：只会踢一下', 'bamboo'],
      ['鲁侯养鸟：三天的盛宴', 'candle'],
      ['九方皋相马：连颜色也看错了的人', 'dunes'],
      ['薛谭学歌：走到郊外又回头', 'kite'],
      ['曲突徙薪：没有着火的那一家', 'snow'],
      ['齐人攫金：他只看见了金子', 'lanterns'],
      ['螳螂捕蝉：露水打湿的衣服', 'fireflies'],
      ['歧路亡羊：岔路里面还有岔路', 'autumn'],
      ['楚人学齐语：换一条街住', 'rain'],
      ['宋人献玉：不收下的宝贝', 'candle'],
      ['铁杵磨针：老婆婆有的是时间', 'lake'],
      ['囫囵吞枣：牙齿和脾的商量', 'tea'],
      ['一叶障目：叶子后面的人', 'pond'],
      ['庄周梦蝶：醒来以后先笑一笑', 'blossom'],
    ],
  },
  {
    id: 7,
    code: 'silu',
    first: '2026-06-20T04:00:00Z',
    everyDays: 21,
    videos: [
      ['从长安的西市出发', 'sunrise'],
      ['河西走廊的风', 'dunes'],
      ['敦煌：一盏灯照一面墙', 'candle'],
      ['楼兰没有留下地址', 'stars'],
      ['喀什的早市', 'tea'],
      ['撒马尔罕的蓝', 'sea'],
    ],
  },
  {
    id: 8,
    code: 'caomu',
    first: '2025-01-05T00:30:00Z',
    everyDays: 15.22,
    videos: [0, 1].flatMap((year) =>
      SOLAR_TERMS.map(([term, first, second]): TitledClip => {
        // The years are the outer loop, so all 24 terms of the first year come before those of the
        // second. Video 1 is 小寒：腊梅先开口, and video 25 is 小寒：窗花是怎么长出来的.
        const [title, clip] = year === 0 ? first : second;
        return [`${term}：${title}`, clip];
      }),
    ),
  },
  {
    id: 9,
    code: 'duanzha',
    first: '2026-04-02T14:00:00Z',
    everyDays: 60,
    videos: [
      ['写给十年后的自己', 'lanterns'],
      ['一封没有寄出的信', 'rain'],
      ['灯罩上的飞蛾', 'candle'],
    ],
  },
];

/**
 * A day is a fixed 24 hours here, so with a whole number in everyDays all episodes of a series
 * have the same time of day in UTC.
 */
const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * The padding makes each ID 11 characters long, the length of a YouTube video ID: dawen has 5
 * letters and gets 5 digits, as in dawen-00001, while duanzha has 7 and gets 3, as in duanzha-001.
 * A code must leave enough digits for the number of videos. Without membersFrom, the default
 * Infinity keeps every episode free. With membersFrom 3, episodes 1 and 2 are free and the rest
 * are for members.
 */
export const episodesOf = ({ code, first, everyDays, membersFrom = Infinity, videos }: SampleSeries) =>
  videos.map(([title, clip], index) => ({
    /** Counted from 1. */
    number: index + 1,
    youtubeVideoId: `${code}-${String(index + 1).padStart(10 - code.length, '0')}`,
    title,
    clip,
    publishedAt: new Date(Date.parse(first) + index * everyDays * DAY_MS).toISOString(),
    access: index + 1 < membersFrom ? ('free' as const) : ('members' as const),
  }));
