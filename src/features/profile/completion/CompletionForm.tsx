import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardAvoider } from '@/shell/KeyboardAvoider';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import type { ProfileCompletionStatus } from './completionStatus';
import { DisplayNameStep } from './DisplayNameStep';
import { SignOutLink } from './SignOutLink';
import { UniqueIdStep } from './UniqueIdStep';

interface CompletionFormProps {
  status: ProfileCompletionStatus;
  displayName: string;
}

/** Asks for the missing parts one by one. */
export function CompletionForm({ status, displayName }: CompletionFormProps) {
  const { spacing } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  return (
    <KeyboardAvoider>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={{ marginTop: top }}
        contentContainerStyle={{
          flexGrow: 1,
          justifyContent: 'center',
          gap: spacing[4],
          paddingHorizontal: spacing.pageMargin,
          paddingTop: spacing[6],
          paddingBottom: bottom + spacing[6],
        }}
      >
        <View style={{ gap: spacing[2] }}>
          <Text role="caption" tone="secondary">
            {status === 'needs_both' ? '第 1/2 步' : '完成消息资料'}
          </Text>
          <Text role="title1">补齐消息资料</Text>
          <Text tone="secondary">显示名称用于账号展示；唯一 ID 会公开用于搜索、个人主页和私信联系。</Text>
        </View>
        <View style={{ gap: spacing[3] }}>
          {status === 'needs_unique_id' ? <UniqueIdStep /> : <DisplayNameStep initialName={displayName} />}
        </View>
        <Text role="caption" tone="tertiary">
          保存后会重新读取两份账号资料；确认完成前不会发送任何私信。
        </Text>
        <SignOutLink />
      </ScrollView>
    </KeyboardAvoider>
  );
}
