import type { WikiPageCard } from '@/core/contract/records/wiki';
import { TypeBadge } from '@/ui/TypeBadge';
import { TextCard } from '../TextCard';
import { describePageType } from './pageTypes';

interface WikiCardProps {
  card: WikiPageCard;
  onPress: () => void;
}

export function WikiCard({ card: { title, summary, snippet, pageType }, onPress }: WikiCardProps) {
  const type = describePageType(pageType);
  return (
    <TextCard title={title} spoken={type.label} summary={snippet || summary} onPress={onPress}>
      {type.label ? <TypeBadge {...type} /> : null}
    </TextCard>
  );
}
