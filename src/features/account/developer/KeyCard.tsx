import type { DeveloperKey } from '@/core/contract/records/apiKeys';
import { Note } from '@/ui/form';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

interface KeyCardProps {
  item: DeveloperKey;
  revoke: () => void;
}

export const KeyCard = ({ item: { name, keyPrefix, status, scopes }, revoke }: KeyCardProps) => (
  <Surface
    level="surface"
    radius="card"
    hairline="all"
    style={{ padding: spacing[3], gap: spacing[2], alignItems: 'flex-start' }}
  >
    <Text>{name}</Text>
    <Note>{[keyPrefix, status, scopes.join(' / ')].join(' · ')}</Note>
    {status === 'active' ? (
      <Pressable44 accessibilityLabel={`吊销 ${name}`} onPress={revoke} hitSlop={{ top: 8, bottom: 8 }}>
        <Text role="callout" tone="danger">
          吊销
        </Text>
      </Pressable44>
    ) : null}
  </Surface>
);
