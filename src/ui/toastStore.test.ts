import { registerToastLayer, toastLayerStore, topLayerKey } from './toastLayerStore';
import { showToast, toastStore } from './toastStore';

const current = () => toastStore.getState().current;
const { dismiss } = toastStore.getState();

test('the timer of a replaced toast does not remove the newer one', () => {
  showToast('A', { durationMs: 0 });
  const first = current();
  showToast('B', {});
  const second = current();
  expect([first, second]).toMatchObject([{ durationMs: 0 }, { message: 'B', durationMs: 2400 }]);

  dismiss(first?.id);
  expect(current()).toBe(second);
  dismiss(second?.id);
  expect(current()).toBeNull();
});

test('toasts with an undo button are shown again after those that replaced them, unless they were dismissed', () => {
  const action = { label: '撤销', onPress: () => {}, isOnlyHere: true };
  const offer = (message: string) => showToast(message, { action });
  const shown = () => {
    const message = current()?.message;
    dismiss(current()?.id);
    return message;
  };
  offer('已屏蔽甲');
  offer('已屏蔽乙');
  const archived = offer('已归档');
  // Once the image is saved, this toast is no longer true, so it is not shown again.
  showToast('未获得相册权限', { action: { label: '去设置', onPress: () => {} } });
  showToast('已保存到相册');
  showToast('已撤销归档');
  dismiss(archived);
  expect([shown(), shown(), shown(), shown()]).toEqual(['已撤销归档', '已屏蔽乙', '已屏蔽甲', undefined]);
});

test('the overlay that was mounted last shows the toasts, and the app once there is no overlay', () => {
  const top = () => topLayerKey(toastLayerStore.getState().layers);
  const removeLayer = [
    registerToastLayer('overlay', 2),
    registerToastLayer('overlay', 4),
    registerToastLayer('app', 9),
    registerToastLayer('app', 5),
    registerToastLayer('overlay', 2),
  ];
  const tops = [top()];
  for (const layer of [1, 0, 2, 3]) {
    removeLayer[layer]?.();
    tops.push(top());
  }
  expect(tops).toEqual([4, 2, 9, 5, undefined]);
});
