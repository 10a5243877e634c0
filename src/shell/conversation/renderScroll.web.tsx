import { Children, type ReactElement, type Ref } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

const UPSIDE_DOWN = { flexDirection: 'column-reverse', justifyContent: 'flex-start' } as const;

type ScrollProps = ScrollViewProps & { ref?: Ref<ScrollView> };

/**
 * For a list that stands on its head. Its first row is the last one in sight, and a browser's screen readers
 * and its Tab key go by the order in the page: there the rows stand as they are seen, and only the layout
 * turns them round.
 */
const ScrollInOrder = ({ children, contentContainerStyle, ...scroll }: ScrollProps) => (
  <ScrollView {...scroll} contentContainerStyle={[contentContainerStyle, UPSIDE_DOWN]}>
    {Children.toArray(children).reverse()}
  </ScrollView>
);

export const renderScroll = (scroll: ScrollViewProps): ReactElement<ScrollViewProps> => (
  <ScrollInOrder {...scroll} />
);
