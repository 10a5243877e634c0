import { AppState } from 'react-native';
import { whenPageHasFocus } from './whenPageHasFocus';

test('the next step after a closed window waits until the page has the focus', () => {
  const act = jest.fn();
  const listen = jest.spyOn(AppState, 'addEventListener');
  whenPageHasFocus(act);
  expect(act).not.toHaveBeenCalled();
  const [event, listener] = listen.mock.calls[0] ?? [];
  expect(event).toBe('focus');
  listener?.('active');
  expect(act).toHaveBeenCalledTimes(1);
});
