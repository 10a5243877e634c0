import type { TextProps } from 'react-native';
import { menuKeys } from '@/ui/primitives/longPress.web';

export const keyboardSelectionProps = (select: () => void) =>
  ({ tabIndex: 0, ...menuKeys(select) }) as TextProps;
