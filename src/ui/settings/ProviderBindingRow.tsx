import { ActivityIndicator } from 'react-native';
import { Pressable44, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { RowChevron, RowTrail } from './NavRow';
import { RowFrame } from './RowFrame';

interface ProviderBindingRowProps {
  /** "Apple" or "Google". */
  provider: string;
  linked: boolean;
  pending: boolean;
  onPress: () => void;
  last?: boolean;
}

function bindingState(pending: boolean, linked: boolean) {
  if (pending) return { value: '验证中…', hint: '正在验证' };
  return linked ? { value: '已绑定', hint: '点击查看状态' } : { value: '未绑定', hint: '点击绑定' };
}

/** Whether a sign-in provider belongs to the account. */
export function ProviderBindingRow({ provider, linked, pending, onPress, last }: ProviderBindingRowProps) {
  const { colors } = useTheme();
  const label = `绑定 ${provider} 账号`;
  const { value, hint } = bindingState(pending, linked);
  return (
    <Pressable44
      testID={`provider-binding-${provider.toLowerCase()}`}
      accessibilityLabel={[label, value, hint].join('，')}
      aria-disabled={pending}
      aria-busy={pending}
      disabled={pending}
      onPress={onPress}
    >
      <RowFrame
        label={label}
        last={last}
        right={
          <RowTrail>
            {pending ? <ActivityIndicator aria-hidden color={colors['text.secondary']} /> : null}
            <Text role="caption" tone="secondary" tabular numberOfLines={1}>
              {value}
            </Text>
            <RowChevron />
          </RowTrail>
        }
      />
    </Pressable44>
  );
}
