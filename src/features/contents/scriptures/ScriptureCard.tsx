import { languageName } from '@/core/contract/languages';
import type { ScriptureListItem } from '@/core/contract/records/scriptures';
import { Text } from '@/ui/primitives';
import { TextCard } from '../TextCard';

interface ScriptureCardProps {
  item: ScriptureListItem;
  onPress: () => void;
}

export function ScriptureCard({ item, onPress }: ScriptureCardProps) {
  const origin = item.translator || languageName(item.language);
  return (
    <TextCard title={item.title} spoken={origin} summary={item.summary} onPress={onPress}>
      <Text role="caption" tone="secondary" numberOfLines={1}>
        {origin}
      </Text>
    </TextCard>
  );
}
