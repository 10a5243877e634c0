import { View } from 'react-native';
import type { AuthMethods } from '@/core/contract/records/security';
import { mayHaveSucceeded } from '@/core/operations';
import { Note } from '@/ui/form';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { isLinked, type Provider } from './providers';

interface PasswordEnrollmentProps {
  methods: AuthMethods;
  providers: readonly Provider[];
}

/** For accounts that so far sign in with a provider only. */
export function PasswordEnrollment({ methods, providers }: PasswordEnrollmentProps) {
  const { pending, run } = useSingleAction();
  const linkedProvider = providers.find((provider) => isLinked(methods, provider));

  const requestEmail = ({ requestPasswordEmail, failureText, emailFailureText }: Provider) =>
    run(async () => {
      try {
        await requestPasswordEmail();
        showToast('设置请求已受理，请查看账号邮箱');
      } catch (error) {
        const isUnclear = mayHaveSucceeded(error);
        showToast(isUnclear ? '结果不确定，请先查看账号邮箱' : (emailFailureText ?? failureText(error)));
      }
    });

  return (
    <View style={{ paddingHorizontal: spacing.pageMargin, gap: spacing[2] }}>
      <Note>设置邮箱密码必须由已连接的登录方式再次验证；相同邮箱不会自动合并账号。</Note>
      {linkedProvider ? (
        <ActionButton
          label={pending ? `等待 ${linkedProvider.name} 验证…` : '设置邮箱密码'}
          disabled={pending}
          onPress={() => requestEmail(linkedProvider)}
        />
      ) : (
        <Note>请先绑定 Apple 或 Google 账号，再设置邮箱密码。</Note>
      )}
    </View>
  );
}
