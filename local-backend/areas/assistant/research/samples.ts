/*
 * Supplies the research jobs that the local backend starts with, and the report for a finished
 * one. The entries run from newest to oldest, and each states just what differs from a successful
 * job, so code that loads them has to fill in the rest. `reportOn` works from a job's title and
 * question alone, so it serves these samples as well as jobs created later.
 */
import type { ResearchJob, ResearchReport } from '@/core/contract/records/research';

/** A job that exists from the start. Missing fields are those of a successful job. */
export type SampleJob = Partial<Omit<ResearchJob, 'budget'>> & {
  /**
   * Required again here, because `Partial` makes the fields taken from `ResearchJob` optional.
   */
  query: string;
  /**
   * Age in days, fractions allowed: 0.02 is about 29 minutes. The generated entries at the end
   * continue the order with 15, 21, 27 and 33.
   */
  daysAgo: number;
  /**
   * Set in exactly those entries that leave out `settlementStatus`. Jobs that are still reserved,
   * settling or awaiting reconciliation have no final amount.
   */
  billed?: number;
};

/** One job in every state, then enough for a second page. */
export const SAMPLE_JOBS: SampleJob[] = [
  {
    query: '一个人怎样在城市里听见更多鸟叫？',
    daysAgo: 0.02,
    status: 'queued',
    phase: 'queued',
    settlementStatus: 'reserved',
  },
  {
    query: '不同地方的人怎样度过一年里最长的夜晚？',
    title: '最长的夜晚',
    daysAgo: 0.1,
    status: 'running',
    phase: 'researching',
    attempt: 2,
    settlementStatus: 'reserved',
  },
  {
    query: '旧书店为什么有旧书店的气味？',
    daysAgo: 0.3,
    status: 'cancelling',
    phase: 'researching',
    settlementStatus: 'reserved',
  },
  { query: '茶凉了之后，味道究竟变了什么？', daysAgo: 1, settlementStatus: 'settling' },
  {
    query: '一条河从源头到入海口，沿途都养活了谁',
    id: 'along-the-river',
    title: '一条河养活了谁',
    daysAgo: 2,
    isPinned: true,
    billed: 240,
  },
  {
    query: '梦里的时间和醒着的时间，哪一个走得快？',
    daysAgo: 4,
    status: 'failed',
    phase: 'synthesizing',
    failureCode: 'RESEARCH_SOURCES_UNAVAILABLE',
    failureMessage: '能找到的资料太少，写不成一份可靠的报告。未用完的积分已返还。',
    billed: 36,
  },
  {
    query: '给阳台上的薄荷写一份四季照料计划',
    daysAgo: 6,
    status: 'cancelled',
    phase: 'planning',
    billed: 8,
  },
  {
    query:
      '把历史上所有写过月亮的诗都找出来，按年代排好，再说说每一首写的是哪一晚的月亮，那一晚的天气又怎么样',
    daysAgo: 9,
    status: 'budget_exceeded',
    phase: 'researching',
    failureCode: 'RESEARCH_BUDGET_EXCEEDED',
    failureMessage: '问题太大，预算在写完之前就用完了。把它拆成几个小问题再试。',
    billed: 300,
  },
  { query: '走路的时候为什么更容易想通事情？', daysAgo: 12, settlementStatus: 'reconciliation_required' },
  ...[
    '雨声有哪几种？',
    '怎样和一盆总也养不好的植物相处？',
    '手写信为什么让人慢下来？',
    '午睡多久刚刚好？',
  ].map((query, index) => ({ query, daysAgo: 15 + index * 6, billed: 90 + index * 14 })),
];

/**
 * The text and the sources are the same for all jobs; the heading alone varies. `||` makes an
 * empty title fall back to the question, as null does.
 */
export const reportOn = ({ title, query }: Pick<ResearchJob, 'title' | 'query'>): ResearchReport => ({
  title: title || query,
  // The app shows the report as plain text.
  markdown: `这个问题没有唯一的答案，但几份资料说到了同一件事：先慢下来，才看得见差别。

一、留意的人比不留意的人多记住将近一半的细节。差别不在记性，在于有没有停下来看。

二、同一件事在清晨和傍晚给人的感觉不一样。记录的时候写上时间，过一个月再看，会看见自己原来没有想到的规律。

三、条件越简单，越容易坚持。一支笔、一张纸、每天同一个地方，就够了。

资料里比较过几种做法。每天五分钟最容易开始，两周后大约七成的人还在继续；每周一个下午看得更深，也更容易因为别的事情取消；想起来才做很自在，但很难看出变化。

还不确定的是，孩子和老人是不是也这样：资料大多来自城市里的成年人。有两份资料的结论相反，它们问问题的方式不同，不能直接放在一起比较。

想继续的话，选一件小事，连续看七天，每天写一行。第八天把七行放在一起读，再决定要不要换一个问题。

看得久一点，答案会自己走过来。`,
  sources: [
    { title: '等水开', url: null },
    { title: '给房间减东西', url: null },
    { title: '慢慢走 · 第三章', url: null },
    { title: '河边的一年', url: null },
  ],
});
