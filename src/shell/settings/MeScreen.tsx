import type { ViewProps } from 'react-native';
import { Page } from '@/shell/Page';
import { MeScreenBody, type MeScreenBodyProps } from './MeScreenBody';

interface MeScreenProps extends Omit<ViewProps, 'children'>, MeScreenBodyProps {
  title: string;
}

/** The page of settings, of signing in and of other forms: a header that stays and a body that scrolls. */
export function MeScreen({ title, keyboardAvoiding, children, ...rest }: MeScreenProps) {
  return (
    <Page {...rest} title={title}>
      <MeScreenBody keyboardAvoiding={keyboardAvoiding}>{children}</MeScreenBody>
    </Page>
  );
}
