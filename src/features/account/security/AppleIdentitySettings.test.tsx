import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Pressable } from 'react-native';
import { ApiError } from '@/core/operations';
import { services } from '@/core/services';
import { AppleIdentitySettings } from './AppleIdentitySettings';
import type { AppleIdentityState } from './contract';
import type { AppleButtonProps } from './NativeAppleAuthenticationButton';
import { appleAuthRuntime } from './runtime';

const LINKED: AppleIdentityState = {
  linked: true,
  canUnlink: true,
  finalMethod: false,
  authorizationState: 'active',
};

const Button = ({ accessibilityLabel, disabled, onPress }: AppleButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={accessibilityLabel}
    disabled={disabled}
    onPress={onPress}
  />
);

const backend = {
  listIdentity: jest.fn<Promise<AppleIdentityState>, []>(),
  unlinkIdentity: jest.fn<Promise<AppleIdentityState>, []>(),
};
const authorize = jest.fn(async () => ({ identityToken: 't', authorizationCode: 'c', rawNonce: 'n' }));

beforeAll(() => {
  Object.assign(services().platform.auth, { appleProofSupported: true, appleButtonSupported: true });
  Object.assign(appleAuthRuntime(), { native: { authorize }, backend, Button });
});

/** Renders the settings of a device that has Apple sign-in. */
async function open(identity: AppleIdentityState) {
  backend.listIdentity.mockResolvedValue(identity);
  render(<AppleIdentitySettings />);
  await act(async () => {});
}

const labels = () => screen.queryAllByRole('button').map((button) => button.props.accessibilityLabel);

test.each([
  [LINKED, 'Apple 已连接', ['断开 Apple 登录']],
  [{ ...LINKED, canUnlink: false, finalMethod: true }, /当前最后一种登录方式/, []],
  [{ ...LINKED, authorizationState: 'consent_revoked' }, 'Apple 授权已撤销', ['重新授权 Apple 登录']],
  [{ ...LINKED, authorizationState: 'unknown' }, 'Apple 登录状态待确认', ['重新授权 Apple 登录']],
  [{ ...LINKED, linked: false }, '登录方式', ['连接 Apple 登录']],
] as [AppleIdentityState, string | RegExp, string[]][])(
  '%j offers the possible actions',
  async (identity, text, buttons) => {
    await open(identity);
    expect(screen.getByText(text)).toBeTruthy();
    expect(labels()).toEqual(buttons);
  },
);

test('a rejected unlink shows the current state, and a second press sends nothing', async () => {
  await open(LINKED);
  backend.unlinkIdentity.mockRejectedValue(
    new ApiError({ status: 409, code: 'AUTHENTICATION_METHOD_REQUIRED' }),
  );
  backend.listIdentity.mockResolvedValue({ ...LINKED, canUnlink: false, finalMethod: true });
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
