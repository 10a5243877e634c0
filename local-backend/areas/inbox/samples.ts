/*
 * Supplies the threads that fill a sample inbox, with their texts. Ages are written as hours
 * before the inbox is created, and ids, times and left-out fields are filled in later by the code
 * that builds the threads. Small helpers make the repetitive entries: files, notices that contain
 * a template key, and the weekly letters.
 */
import { randomUUID } from 'node:crypto';
import type { FlagKey } from '@/core/config/flagDefinitions';
import { ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { textContent } from '../../bytes';
import type { StoredFile, StoredMessage, StoredThread } from './storedThread';

/**
 * Fields may be left out and then take the defaults for a new thread. A sample without read starts
 * at 0, so messages that are not from the user show as unread.
 */
type SampleThread = Partial<Omit<StoredThread, 'id' | 'messages' | 'createdAt'>> & {
  /**
   * Applies to the messages as well, since they take the thread's time unless they have their own.
   */
  hoursAgo: number;
  /**
   * Listed oldest first, because read counts from the start: two messages with read at 1 leave the
   * second unread. A message without a sender becomes a 'system' message.
   */
  messages: Partial<StoredMessage>[];
};

/**
 * Makes a text file that can be downloaded once; after that the server answers 410.
 */
function file(filename: string, text: string): StoredFile {
  // Built first, so that the size below is taken from the content itself and agrees with what a
  // download delivers.
  const content = textContent(text);
  return {
    id: randomUUID(),
    filename,
    contentType: 'text/plain',
    sizeBytes: content.size,
    oneTime: true,
    // Each call returns the same content object, which was built when the sample was defined.
    content: () => content,
    isDownloaded: false,
  };
}

/** A notification that contains only a template key: the app has the text. */
const notice = (key: string, hoursAgo: number, flag?: FlagKey): SampleThread => ({
  hoursAgo,
  flag,
  read: 1,
  template: { key },
  messages: [{ template: { key } }],
});

/**
 * Each key ends up in a title and each value is the message. The order sets the age: the first
 * letter is 400 hours old and each one after it a week older, so the twelfth is 400 + 11 × 168 =
 * 2248 hours old, still newer than the welcome notice at 2500. Together with the other samples,
 * the letters make the list longer than one page of ten.
 */
const WEEKLY = {
  雨声: '下雨的晚上，屋檐替我们说了很多话。',
  早市: '卖豆腐的人，比太阳先到。',
  旧信: '有些话，隔了十年才读懂。',
  晒书: '书摊在太阳底下，字也伸了伸懒腰。',
  慢车: '每站都停的车，看得见每一站的人。',
  灯塔: '它不去找船，只是一直亮着。',
  竹影: '风把竹子写在墙上，写完又擦掉。',
  初雪: '第一场雪很轻，轻得没有人去关窗。',
  渡口: '船在对岸的时候，就是坐下来的时候。',
  麦田: '风没有脚印，麦子替它留着。',
  夜航: '看不见岸的时候，先看星星。',
  春茶: '头一泡，敬给等了一个冬天的人。',
};

/** A thread of every kind. */
export const SAMPLE_THREADS: SampleThread[] = [
  {
    hoursAgo: 2,
    source: 'user',
    title: '换了手机以后，摘录没有同步',
    isOpen: true,
    read: 1,
    messages: [
      { sender: 'user', bodyMd: '旧手机上有四十多条摘录，新手机上只看到三条。' },
      {
        sender: 'operator',
        bodyMd: '您好，我们看到了：摘录都在，只是新手机还没有读完。请打开“摘录与笔记”，往下拉一次。',
      },
    ],
  },
  {
    hoursAgo: 6,
    source: 'campaign',
    category: 'content',
    title: '新一期：等水开',
    cta: { label: '去看看', target: `${ROOT_WEB_ORIGIN}/archive/kettle-7m30/` },
    messages: [{ bodyMd: '七分半钟，只等一壶水。' }],
  },
  {
    hoursAgo: 20,
    source: 'direct',
    title: '您要的资料',
    read: 1,
    messages: [
      {
        sender: 'operator',
        bodyMd: '这是您上周要的朗读清单，还有一份场地说明。下载链接各只能用一次。',
        files: [
          file('朗读清单.txt', '一、河边的一年\n二、给夜晚的信\n三、南窗\n'),
          file('场地说明.txt', '二楼，进门左转。请带一件外套。\n'),
        ],
      },
    ],
  },
  {
    hoursAgo: 30,
    source: 'campaign',
    title: '下个月的读书会',
    read: 1,
    cta: { label: '查看活动', target: `${ROOT_WEB_ORIGIN}/wiki/pao-cha/` },
    messages: [
      {
        bodyMd:
          '下个月我们一起读《雨季茶事》。\n\n每周六晚上八点，在线上，不用准备什么，带一杯热的就好。\n\n第一次来的朋友可以只听。',
      },
    ],
  },
  notice('research_failed', 48, 'ai_features'),
  notice('research_completed', 50, 'ai_features'),
  notice('reward_redeemed', 70, 'reward_token_redemption'),
  notice('credit_topup_completed', 75, 'ai_features'),
  notice('referral_reward_earned', 90, 'ai_features'),
  {
    hoursAgo: 130,
    source: 'campaign',
    category: 'content',
    title: '这一篇已经撤下',
    read: 1,
    cta: { label: '打开', target: 'https://elsewhere.example/gone' },
    messages: [{ bodyMd: '原来的页面不在了。' }],
  },
  {
    hoursAgo: 300,
    source: 'user',
    title: '睡眠定时可以再长一点吗？',
    read: 3,
    messages: [
      { sender: 'user', bodyMd: '两个小时不太够。' },
      { sender: 'operator', bodyMd: '记下了，我们会在下个版本里考虑。' },
      { sender: 'system', bodyMd: '这个工单已经结束。' },
    ],
  },
  {
    hoursAgo: 330,
    source: 'partner',
    title: '来自合作书店的问候',
    read: 1,
    messages: [{ bodyMd: '店里到了一架旧书，路过的时候进来坐坐，茶是免费的。' }],
  },
  ...Object.entries(WEEKLY).map(([word, bodyMd], index) => ({
    hoursAgo: 400 + index * 168,
    source: 'campaign',
    title: `每周一信：${word}`,
    read: 1,
    messages: [{ bodyMd }],
  })),
  notice('welcome', 2500),
  notice('something_new', 2600),
];
