import { type PopoverAlign, popoverPlacement } from './popoverPlacement';

const screen = { width: 360, height: 780, safeTop: 24, safeBottom: 16 };
const bubble = { x: 100, y: 500, width: 120, height: 40 };
const button = { x: 300, y: 30, width: 44, height: 44 };

test.each([
  ['below', bubble, [280, 152], 'center', {}, [546, 20, 280]],
  ['above, where there is no room below', { ...bubble, y: 650 }, [280, 152], 'center', {}, [492, 20, 280]],
  ['above the keyboard', bubble, [280, 152], 'center', { safeBottom: 300 }, [316, 20, 280]],
  ['from the top, when it is too high', { ...bubble, y: 650 }, [280, 800], 'center', {}, [36, 20, 280]],
  ['under a button in the corner', button, [220, 236], 'end', {}, [80, 124, 220]],
  ['narrower, on a narrow screen', button, [500, 100], 'start', {}, [80, 12, 336]],
])('a menu opens %s', (_name, anchor, [width, height], align, change, [top, left, shownWidth]) => {
  const placement = popoverPlacement(
    anchor,
    { width: width as number, height: height as number },
    { ...screen, ...change },
    align as PopoverAlign,
  );
  expect(placement).toMatchObject({ top, left, width: shownWidth });
});
