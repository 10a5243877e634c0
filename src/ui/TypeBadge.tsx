import { Surface, type SurfaceLevel, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

/** A small label that names the type of the item on which it is shown. */
export const TypeBadge = ({ label, tint }: { label: string; tint?: SurfaceLevel }) => (
  <Surface
    level={tint ?? 'surface'}
    radius="chip"
    style={{
      alignSelf: 'flex-start',
      minHeight: 20,
      justifyContent: 'center',
      paddingHorizontal: spacing[2],
    }}
  >
    <Text role="micro" tone={tint ? 'primary' : 'secondary'}>
      {label}
    </Text>
  </Surface>
);
