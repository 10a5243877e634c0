import { rootBackAction } from './rootBack';
import { evaluateScreenGuards } from './screens';
import { type TabName, tabFromSegments } from './tabs';

test.each([
  ['NOTES_ASK_AI', null, false, 'login-required'],
  ['NOTES_ASK_AI', 'lin', false, 'flag-off'],
  ['NOTES_ASK_AI', 'lin', true, 'allow'],
  ['CHAT_LIST', undefined, true, 'waiting'],
  ['CHAT_LIST', 'lin', false, 'allow'],
  ['EBOOK_TOC', null, false, 'flag-off'],
  ['EBOOK_TOC', undefined, true, 'allow'],
] as const)('%s for the user %s with its flag %s: %s', (screenId, userId, enabled, kind) => {
  expect(evaluateScreenGuards(screenId, { userId, isFlagEnabled: () => enabled }).kind).toBe(kind);
});

test.each([
  [['(main)', '(tabs)', 'contents', 'notes'], true, 'back'],
  [['(main)', '(tabs)', 'contents'], false, 'videos'],
  [['(main)', '(tabs)', 'videos'], false, 'handled by the system'],
  [['(main)', 'videos', '[videoId]'], false, 'handled by the system'],
])('the back button on %j, history %s: %s', (segments, canGoBack, outcome) => {
  const done: (TabName | 'back')[] = [];
  const handled = rootBackAction({
    canGoBack: () => canGoBack,
    goBack: () => done.push('back'),
    currentTab: () => tabFromSegments(segments),
    goToTab: (tab) => done.push(tab),
  });
  expect(handled ? done : ['handled by the system']).toEqual([outcome]);
});
