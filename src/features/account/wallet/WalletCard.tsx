import { Surface, type SurfaceProps } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

export const WalletCard = (props: SurfaceProps) => (
  <Surface
    {...props}
    level="surface"
    hairline="all"
    radius="card"
    style={{ padding: spacing.cardPadding, gap: spacing[3] }}
  />
);
