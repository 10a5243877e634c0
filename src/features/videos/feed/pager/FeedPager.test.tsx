import { fireEvent, render, screen } from '@testing-library/react-native';
import { FeedPager } from './FeedPager';

const HEIGHT = 700;

function open(shownPage: number) {
  const onPageInView = jest.fn();
  const pager = (shown: number, jump: { page: number; animated?: boolean }) => (
    <FeedPager
      items={[{ id: 1 }, { id: 2 }, { id: 3 }]}
      shownPage={shown}
      jump={jump}
      isMoving={false}
      keepsPosition
      pageHeight={HEIGHT}
      shownPageHeight={HEIGHT}
      scrollEnabled
      renderPage={() => null}
      onPageInView={onPageInView}
      onDragStart={() => {}}
      onDragEnd={() => {}}
      onSettle={() => {}}
    />
  );
  render(pager(shownPage, { page: shownPage }));
  return {
    onPageInView,
    goToTop: () => screen.rerender(pager(0, { page: 0, animated: true })),
    scroll: (y: number) =>
      fireEvent(screen.getByTestId('video-feed-list'), 'scroll', {
        nativeEvent: { contentOffset: { x: 0, y } },
      }),
  };
}

test('on its way to the first page, the list shows no other video', () => {
  const { onPageInView, goToTop, scroll } = open(2);
  goToTop();
  for (const y of [HEIGHT, 300, 0]) scroll(y);
  expect(onPageInView).not.toHaveBeenCalled();
  scroll(HEIGHT);
  expect(onPageInView).toHaveBeenCalledWith(1);
});
