import type { Persona } from '@/core/contract/records/personas';
import { ListRow } from '@/ui/ListRow';
import { Pressable44, Text } from '@/ui/primitives';
import { capabilityBadges } from './personaGroups';

interface PersonaCardProps {
  persona: Persona;
  isDefault: boolean;
  onPress: () => void;
}

export function PersonaCard({ persona, isDefault, onPress }: PersonaCardProps) {
  const { name, description } = persona;
  const badges = capabilityBadges(persona).join(' · ');
  return (
    <Pressable44
      accessibilityLabel={[name, description, isDefault && '默认助理'].filter(Boolean).join('，')}
      onPress={onPress}
    >
      <ListRow>
        <Text role="headline" numberOfLines={1}>
          {name}
        </Text>
        {description ? (
          <Text role="caption" tone="secondary" numberOfLines={1}>
            {description}
          </Text>
        ) : null}
        {badges ? (
          <Text role="micro" tone="tertiary">
            {badges}
          </Text>
        ) : null}
        {isDefault ? (
          <Text role="micro" tone="link">
            默认助理
          </Text>
        ) : null}
      </ListRow>
    </Pressable44>
  );
}
