import type { ReactNode } from 'react';
import type { ViewProps } from 'react-native';
import { Page } from '@/shell/Page';
import { PageScroll } from './PageScroll';

interface MeScreenProps extends ViewProps {
  title: string;
  onBack?: () => void;
  /** For screens with text fields: the body ends where the keyboard begins. */
  keyboardAvoiding?: boolean;
  children: ReactNode;
}

/** A page for settings, for the sign-in and for other forms: the body scrolls below a fixed header. */
export const MeScreen = ({ title, keyboardAvoiding, children, ...rest }: MeScreenProps) => (
  <Page {...rest} title={title}>
    <PageScroll keyboardAvoiding={keyboardAvoiding}>{children}</PageScroll>
  </Page>
);
