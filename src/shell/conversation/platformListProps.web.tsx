import { Children, isValidElement, type ReactElement, type Ref } from 'react';
import { ScrollView, type ScrollViewProps, View, type ViewStyle } from 'react-native';

const REVERSED = { flexDirection: 'column-reverse', justifyContent: 'flex-start' } as const;

/**
 * Browsers keep a visible element in its place when content above it changes. This style excludes an element from that.
 */
const NO_ANCHOR = { overflowAnchor: 'none' } as ViewStyle;

type ScrollProps = ScrollViewProps & { ref?: Ref<ScrollView> };

/**
 * For an inverted list, whose first row is at the bottom. In browsers, screen readers and the Tab key go by the order
 * in the document. So the rows are in their visible order there, and only the layout is reversed.
 */
const ScrollInOrder = ({ children, contentContainerStyle, ...scroll }: ScrollProps) => (
  <ScrollView {...scroll} contentContainerStyle={[contentContainerStyle, REVERSED]}>
    {Children.toArray(children)
      .reverse()
      .map((child) =>
        // Two elements must not be kept in their place. The line above the oldest message moves up with each older
        // page: the list would follow it, and load all pages. The space for rows that are not rendered yet changes its
        // height.
        isValidElement(child) && /\$(footer|spacer)/.test(child.key ?? '') ? (
          <View key={child.key} style={NO_ANCHOR}>
            {child}
          </View>
        ) : (
          child
        ),
      )}
  </ScrollView>
);

export const platformListProps = {
  renderScrollComponent: (scroll: ScrollViewProps): ReactElement<ScrollViewProps> => (
    <ScrollInOrder {...scroll} />
  ),
  // The list measures rows by their index, which changes with each new message. If it replaced the rows below the
  // visible ones with a space, that space would have the wrong height, and move the text that is being read.
  disableVirtualization: true,
};
