import { Children, type ReactElement, type Ref } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

const REVERSED = { flexDirection: 'column-reverse', justifyContent: 'flex-start' } as const;

type ScrollProps = ScrollViewProps & { ref?: Ref<ScrollView> };

/**
 * For an inverted list, whose first row is at the bottom. In browsers, screen readers and the Tab key go by the order
 * in the document. So the rows are in their visible order there, and only the layout is reversed.
 */
const ScrollInOrder = ({ children, contentContainerStyle, ...scroll }: ScrollProps) => (
  <ScrollView {...scroll} contentContainerStyle={[contentContainerStyle, REVERSED]}>
    {Children.toArray(children).reverse()}
  </ScrollView>
);

export const renderScroll = (scroll: ScrollViewProps): ReactElement<ScrollViewProps> => (
  <ScrollInOrder {...scroll} />
);
