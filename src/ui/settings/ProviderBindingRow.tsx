import { ActivityIndicator } from 'react-native';
import { Pressable44, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { RowChevron, RowTrail } from './NavRow';
import { RowFrame } from './RowFrame';

interface ProviderBindingRowProps {
  /** "Apple" or "Google". */
  provider: string;
  linked: boolean;
  /** Shown while it is unknown whether the provider is linked. */
  unknown?: string;
  pending: boolean;
  onPress: () => void;
}

function bindingState({ pending, linked, unknown }: ProviderBindingRowProps) {
  if (pending) return { value: '验证中…', hint: '正在验证' };
  if (unknown !== undefined) return { value: unknown, hint: '点击重新读取' };
  return linked ? { value: '已绑定', hint: '点击查看状态' } : { value: '未绑定', hint: '点击绑定' };
}

/** Shows whether a sign-in provider is linked to the account. */
export function ProviderBindingRow(props: ProviderBindingRowProps) {
  const { provider, pending, onPress } = props;
  const { colors } = useTheme();
  const label = `绑定 ${provider} 账号`;
  const { value, hint } = bindingState(props);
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
