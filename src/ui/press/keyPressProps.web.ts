import type { ViewProps } from 'react-native';

export const keyPressProps = (press: () => void) =>
  ({
    onKeyDown(event: KeyboardEvent) {
      if (event.repeat || (event.key !== 'Enter' && event.key !== ' ')) return;
      event.preventDefault();
      press();
    },
  }) as object as ViewProps;
