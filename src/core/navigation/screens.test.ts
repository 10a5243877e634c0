import { rootBackAction } from './rootBack';
import { evaluateScreenGuards } from './screens';
import { type TabName, tabFromSegments } from './tabs';

test.each([
  ['NOTES_ASK_AI', 'anonymous', false, 'login-required'],
  ['NOTES_ASK_AI', 'authenticated', false, 'flag-off'],
  ['NOTES_ASK_AI', 'authenticated', true, 'allow'],
  ['CHAT_LIST', 'recoverable-offline', true, 'login-required'],
  ['CHAT_LIST', 'authenticated', false, 'allow'],
  ['EBOOK_TOC', 'anonymous', false, 'flag-off'],
  ['EBOOK_TOC', 'unknown', true, 'allow'],
] as const)('%s while %s with its flag %s: %s', (screenId, authStatus, enabled, kind) => {
  expect(evaluateScreenGuards(screenId, { authStatus, isFlagEnabled: () => enabled }).kind).toBe(kind);
});

test.each([
  [['(main)', '(tabs)', 'contents', 'notes'], true, 'back'],
  [['(main)', '(tabs)', 'contents'], false, 'videos'],
  [['(main)', '(tabs)', 'videos'], false, 'left to the system'],
  [['(main)', 'videos', '[videoId]'], false, 'left to the system'],
])('the back button on %j, history %s: %s', (segments, canGoBack, outcome) => {
  const done: (TabName | 'back')[] = [];
  const handled = rootBackAction({
    canGoBack: () => canGoBack,
    goBack: () => done.push('back'),
    currentTab: () => tabFromSegments(segments),
    goToTab: (tab) => done.push(tab),
  });
  expect(handled ? done : ['left to the system']).toEqual([outcome]);
});
