import type { ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { useTheme } from '@/ui/theme';
import { MeScreenHeader, type MeScreenHeaderProps } from './MeScreenHeader';

interface PageProps extends MeScreenHeaderProps, ViewProps {
  children: ReactNode;
}

/** A page with its title and the way back above it, whatever state the rest is in. */
export function Page({ title, subtitle, onBack, action, children, style, ...view }: PageProps) {
  const { colors } = useTheme();
  return (
    <View {...view} style={[{ flex: 1, backgroundColor: colors['bg.canvas'] }, style]}>
      <MeScreenHeader title={title} subtitle={subtitle} onBack={onBack} action={action} />
      {children}
    </View>
  );
}
