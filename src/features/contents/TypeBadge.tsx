import { Surface, type SurfaceLevel, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

interface TypeBadgeProps {
  label: string;
  tint: SurfaceLevel;
}

/** Says in a word what kind of text something is. */
export const TypeBadge = ({ label, tint }: TypeBadgeProps) => (
  <Surface
    level={tint}
    radius="chip"
    style={{
      alignSelf: 'flex-start',
      minHeight: 20,
      justifyContent: 'center',
      paddingHorizontal: spacing[2],
    }}
  >
    <Text role="micro">{label}</Text>
  </Surface>
);
