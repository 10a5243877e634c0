import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useUserQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { AppleButton } from '@/features/auth/apple';
import { Failure, Note, TextLink } from '@/ui/form';
import { Pressable44, Text } from '@/ui/primitives';
import { SettingsGroup } from '@/ui/settings';
import { spacing } from '@/ui/theme';
import { appleDeviceHint } from '../appleDeviceHint';
import { appleIdentityOf, useAppleIdentity } from './useAppleIdentity';

/** Apple's part of the sign-in methods. Only Apple devices can change it. */
export function AppleIdentitySettings() {
  const { appleProofSupported, appleIdentityReadOnly } = services().platform.auth;
  if (appleProofSupported) return <InteractiveIdentity />;
  return appleIdentityReadOnly ? <ReadOnlyIdentity /> : null;
}

const SignInMethods = ({ testID, children }: { testID: string; children: ReactNode }) => (
  <SettingsGroup title="登录方式">
    <View testID={testID} style={{ padding: spacing[3], gap: spacing[2] }}>
      {children}
    </View>
  </SettingsGroup>
);

const RetryLink = ({ onPress }: { onPress: () => void }) => (
  <View style={{ alignItems: 'flex-start' }}>
    <TextLink role="caption" label="重试" accessibilityLabel="重试读取 Apple 登录状态" onPress={onPress} />
  </View>
);

function ReadOnlyIdentity() {
  const { data, isError, isPaused, refetch } = useUserQuery('listMyAuthIdentities', { staleTime: 0 });
  const isUnavailable = !data && (isError || isPaused);
  const linked = data && (appleIdentityOf(data).isLinked ? 'Apple 已连接' : '未连接「通过 Apple 登录」');
  return (
    <SignInMethods testID="ACCOUNT_DATA.apple-identities-readonly">
      <Text>{linked ?? (isUnavailable ? 'Apple 登录状态暂不可用' : '正在读取登录方式…')}</Text>
      {isUnavailable ? <RetryLink onPress={refetch} /> : null}
      <Note>{`「通过 Apple 登录」的连接与断开只能在 Apple 设备上完成。${appleDeviceHint()}`}</Note>
    </SignInMethods>
  );
}

function InteractiveIdentity() {
  const { identity, isLoading, failure, running, link, unlink, retry } = useAppleIdentity();
  const linkButton = (label: string) => (
    <AppleButton purpose="link" accessibilityLabel={label} disabled={running !== null} onPress={link} />
  );

  function content() {
    if (isLoading) return <Note>正在读取登录方式…</Note>;
    if (!identity?.isLinked) return linkButton('连接 Apple 登录');
    if (identity.authorization !== 'active') {
      return (
        <>
          <Text>{identity.authorization === 'revoked' ? 'Apple 授权已撤销' : 'Apple 登录状态待确认'}</Text>
          <Note>请重新通过 Apple 原生验证，恢复这项登录方式。</Note>
          {linkButton('重新授权 Apple 登录')}
        </>
      );
    }
    return (
      <>
        <Text>Apple 已连接</Text>
        {identity.canUnlink ? (
          <Pressable44
            accessibilityLabel="断开 Apple 登录"
            disabled={running !== null}
            onPress={unlink}
            hitSlop={{ top: 13, bottom: 13 }}
          >
            <Text role="callout" tone="danger">
              {running === 'unlink' ? '正在断开…' : '断开 Apple 登录'}
            </Text>
          </Pressable44>
        ) : (
          <Note>Apple 是当前最后一种登录方式。请先连接其它方式，再断开 Apple。</Note>
        )}
      </>
    );
  }

  return (
    <SignInMethods testID="ACCOUNT_DATA.apple-identities">
      {content()}
      <Failure>{failure}</Failure>
      {retry ? <RetryLink onPress={retry} /> : null}
    </SignInMethods>
  );
}
