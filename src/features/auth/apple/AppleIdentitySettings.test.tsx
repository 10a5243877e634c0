import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { callServer } from '@/core/callServer';
import { ApiError } from '@/core/operations';
import { services } from '@/core/services';
import { AppleIdentitySettings } from './AppleIdentitySettings';

jest.mock('@/core/callServer', () => ({ callServer: jest.fn() }));
jest.mock('./AppleButton', () => ({ AppleButton: jest.requireActual('@/ui/primitives').Pressable44 }));

const APPLE = { provider: 'apple', authorizationState: 'active' };
const GOOGLE = { provider: 'google' };
const methods = (...identities: object[]) => ({ passwordEnabled: true, identities });

const ask = jest.mocked(callServer) as unknown as jest.Mock<Promise<unknown>, [string]>;
const authorize = jest.fn(async () => ({ identityToken: 't', authorizationCode: 'c', rawNonce: 'n' }));

beforeAll(() => {
  Object.assign(services().platform.auth, { appleSignInSupported: true, apple: { authorize } });
});

/** The account's page on a device that has Apple sign-in. */
async function open(answer: object) {
  ask.mockResolvedValue(answer);
  render(<AppleIdentitySettings />);
  await act(async () => {});
}

const labels = () => screen.queryAllByRole('button').map((button) => button.props.accessibilityLabel);

test.each([
  [methods(GOOGLE, APPLE), 'Apple 已连接', ['断开 Apple 登录']],
  [methods({ ...APPLE, unlinkable: false }), /当前最后一种登录方式/, []],
  [{ ...methods(APPLE), passwordEnabled: false }, /当前最后一种登录方式/, []],
  [methods({ ...APPLE, authorizationState: 'consent_revoked' }), 'Apple 授权已撤销', ['重新授权 Apple 登录']],
  [methods({ provider: 'apple' }), 'Apple 登录状态待确认', ['重新授权 Apple 登录']],
  [methods(GOOGLE), '登录方式', ['连接 Apple 登录']],
])('%j offers what is left to do', async (answer, text, buttons) => {
  await open(answer);
  expect(screen.getByText(text)).toBeTruthy();
  expect(labels()).toEqual(buttons);
});

test('a refused unlink shows how the account stands by now; a press too many asks for nothing', async () => {
  await open(methods(APPLE));
  ask.mockImplementation(async (operationId) => {
    if (operationId === 'listMyAuthIdentities') return methods({ ...APPLE, unlinkable: false });
    throw new ApiError({ status: 409, code: 'AUTHENTICATION_METHOD_REQUIRED' });
  });
  authorize.mockClear();
  const unlink = screen.getByRole('button');
  await act(async () => {
    fireEvent.press(unlink);
    fireEvent.press(unlink);
  });
  expect(authorize).toHaveBeenCalledTimes(1);
  expect(screen.getByText(/当前最后一种登录方式/)).toBeTruthy();
  expect(screen.queryByRole('alert')).toBeNull();
});
