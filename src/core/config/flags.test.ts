import { createFlagStore, evaluateProtocolFlag, FLAG_COUNT, flagSnapshot, isFlagEnabled } from './flags';

test('in a new store, the twenty released features without further conditions are on', () => {
  const store = createFlagStore('production');
  const on = Object.values(flagSnapshot(store)).filter(Boolean);
  expect({ defined: FLAG_COUNT, on: on.length }).toEqual({ defined: 41, on: 20 });
});

test("writing comments needs the server's permission, and a sign-out withdraws it", () => {
  const store = createFlagStore('production');
  const isOn = () => isFlagEnabled(store, 'public_comment_write');
  expect([isOn(), evaluateProtocolFlag('public_comment_write', store.getState())]).toEqual([false, true]);
  store.getState().setServerCapabilities({ public_comment_write: true });
  expect(isOn()).toBe(true);
  store.getState().resetRuntime();
  expect(isOn()).toBe(false);
});

test('an override can switch a feature off, but on only when it has been released', () => {
  const store = createFlagStore('production');
  const { setOverride, setAuthority } = store.getState();
  setOverride('push_notifications', false);
  setOverride('ai_features', true);
  expect([isFlagEnabled(store, 'push_notifications'), isFlagEnabled(store, 'ai_features')]).toEqual([
    false,
    false,
  ]);
  setAuthority('ai_features', { buildIncluded: true, storeApproved: true });
  expect(isFlagEnabled(store, 'ai_features')).toBe(true);
  setOverride('ai_features', null);
  expect(isFlagEnabled(store, 'ai_features')).toBe(false);
  setAuthority('messaging_store_safety', { buildIncluded: true, storeApproved: true });
  setOverride('messaging_store_safety', true);
  expect(isFlagEnabled(store, 'messaging_store_safety')).toBe(false);
});

test('in the fixture profile only the override counts', () => {
  const store = createFlagStore('fixture');
  store.getState().setOverride('persona_knowledge_upload', true);
  store.getState().setOverride('public_comment_write', true);
  store.getState().setOverride('video_matrix_feed', false);
  expect(flagSnapshot(store)).toMatchObject({
    persona_knowledge_upload: true,
    public_comment_write: true,
    video_matrix_feed: false,
  });
});
