import { APP_WEB_ORIGIN } from '@/core/contract/origins';

export interface LegalArtifact {
  title: string;
  url: string;
}

/** The public legal documents on our website. */
export const LEGAL_ARTIFACTS = {
  privacy: { title: '隐私政策', url: `${APP_WEB_ORIGIN}/legal/privacy` },
  terms: { title: '使用条款', url: `${APP_WEB_ORIGIN}/legal/terms` },
  eula: { title: '最终用户许可协议', url: `${APP_WEB_ORIGIN}/legal/eula` },
  community: { title: '社区规范', url: `${APP_WEB_ORIGIN}/legal/community` },
  'account-deletion': { title: '账号删除帮助', url: `${APP_WEB_ORIGIN}/legal/account-deletion` },
  support: { title: '支持与联系', url: `${APP_WEB_ORIGIN}/support` },
} satisfies Record<string, LegalArtifact>;

/** Returns the document for a key from a link, or null when there is none. */
export const legalArtifact = (key: string): LegalArtifact | null =>
  Object.hasOwn(LEGAL_ARTIFACTS, key) ? LEGAL_ARTIFACTS[key as keyof typeof LEGAL_ARTIFACTS] : null;
