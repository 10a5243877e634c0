import { View } from 'react-native';
import { Failure, Field, Form } from '@/ui/form';
import { CURRENT_PASSWORD_FIELD } from '@/ui/form/fieldPresets';
import { InfoBlock } from '@/ui/settings';
import { ActionButton } from '@/ui/state';
import { appleDeviceHint } from '../appleDeviceHint';
import type { IdentityCheck, Provider } from './identityChecks';
import type { AccountDeletionFlow } from './useAccountDeletion';
import type { ChosenIdentityCheck } from './useIdentityCheck';

const PROVIDER_NAME: Record<Provider, string> = { apple: 'Apple', google: 'Google' };

interface DeletionIdentityCheckProps {
  flow: AccountDeletionFlow;
  identityCheck: ChosenIdentityCheck;
}

/** Lets the user choose how to confirm their identity. */
export function DeletionIdentityCheck({
  flow,
  identityCheck: { password, setPassword, choose },
}: DeletionIdentityCheckProps) {
  const { available, missing } = flow.identityChecks;
  if (missing.length > 0) return <IdentityCheckElsewhere missing={missing} />;

  const hasPassword = available.includes('password');
  const continueWith = (method: IdentityCheck) => {
    choose(method);
    flow.proceed();
  };
  return (
    <Form>
      {hasPassword ? (
        <>
          <Field
            label="当前密码"
            preset={CURRENT_PASSWORD_FIELD}
            value={password}
            onChangeText={setPassword}
            onSubmit={() => continueWith('password')}
          />
          <Failure>{flow.state.error?.message ?? null}</Failure>
          <ActionButton variant="quiet" label="使用密码继续" onPress={() => continueWith('password')} />
        </>
      ) : null}
      {available.map((method) =>
        method === 'password' ? null : (
          <ActionButton
            key={method}
            variant="quiet"
            label={
              hasPassword ? `改用 ${PROVIDER_NAME[method]} 验证` : `使用 ${PROVIDER_NAME[method]} 验证继续`
            }
            onPress={() => continueWith(method)}
          />
        ),
      )}
    </Form>
  );
}

/** For an account without a password whose provider is not available on this device. */
function IdentityCheckElsewhere({ missing }: { missing: readonly Provider[] }) {
  const waitsForGoogle = missing.includes('google');
  const lines = waitsForGoogle
    ? [
        '这个账号目前只有 Google 登录这一种登录方式。',
        '删除账号必须先完成一次全新的 Google 验证，当前服务或设备暂时无法进行。',
        '请稍后重试，或先在账号安全中设置邮箱与密码。',
        '设置密码后可以回到这里用密码继续删除。',
      ]
    : [
        '这个账号目前只有「通过 Apple 登录」这一种登录方式。',
        '删除账号必须先完成一次全新的 Apple 验证，本设备无法进行。',
        appleDeviceHint(),
        '或先在 Apple 设备上为账号设置邮箱与密码，然后回到这里用密码继续删除。',
      ];
  return (
    <View testID="ACCOUNT_DELETE.platform-blocked">
      <InfoBlock
        title="需要一次原登录方式验证"
        lines={[
          // The first line says that there is only one sign-in method. Omit it when both providers are linked.
          ...(missing.length > 1 ? lines.slice(1) : lines),
          '也可以在网页端按删除说明提交申请；提交后可在公开状态页按请求号匿名查询进度。',
        ]}
      />
    </View>
  );
}
