import type { InboxThread } from '@/core/contract/records/inbox';

type Template = InboxThread['template'];

/** For notices that the server sends without a text. */
export const INBOX_TEMPLATE_TITLES: Readonly<Record<string, string>> = {
  welcome: '欢迎加入 Quillspire',
  credit_topup_completed: '积分已到账',
  reward_redeemed: '奖励已兑换',
  referral_reward_earned: '推荐奖励已到账',
  research_completed: '深度研究已完成',
  research_failed: '深度研究未完成',
};

const titleOf = (template: Template): string | undefined =>
  template && Object.hasOwn(INBOX_TEMPLATE_TITLES, template.key)
    ? INBOX_TEMPLATE_TITLES[template.key]
    : undefined;

export const noticeTitle = (template: Template): string => titleOf(template) ?? '系统通知';
export const noticeBody = (template: Template): string => titleOf(template) ?? '平台通知';

/** Lists show a shorter title for the welcome notice. */
export const noticeLabel = (template: Template): string =>
  template?.key === 'welcome' ? '欢迎加入' : noticeBody(template);
