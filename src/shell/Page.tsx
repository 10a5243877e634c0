import type { ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { useTheme } from '@/ui/theme';
import { MeScreenHeader, type MeScreenHeaderProps } from './MeScreenHeader';

interface PageProps extends MeScreenHeaderProps, ViewProps {
  children: ReactNode;
}

/** A page whose title and back button are shown in every state, also while it loads. */
export function Page({ title, subtitle, onBack, action, children, style, ...view }: PageProps) {
  const { colors } = useTheme();
  return (
    <View {...view} style={[{ flex: 1, backgroundColor: colors['bg.canvas'] }, style]}>
      <MeScreenHeader title={title} subtitle={subtitle} onBack={onBack} action={action} />
      {children}
    </View>
  );
}
