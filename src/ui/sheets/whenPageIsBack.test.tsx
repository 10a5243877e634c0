import { AppState } from 'react-native';
import { whenPageIsBack } from './whenPageIsBack';

test('what follows on a window waits for the page to have the focus', () => {
  const act = jest.fn();
  const listen = jest.spyOn(AppState, 'addEventListener');
  whenPageIsBack(act);
  expect(act).not.toHaveBeenCalled();
  const [event, hear] = listen.mock.calls[0] ?? [];
  expect(event).toBe('focus');
  hear?.('active');
  expect(act).toHaveBeenCalledTimes(1);
});
