import type { WheelEvent } from 'react';

export const scrollsByWheel = {
  onWheel({ currentTarget, deltaX, deltaY }: WheelEvent<HTMLElement>) {
    if (Math.abs(deltaY) > Math.abs(deltaX)) currentTarget.scrollLeft += deltaY;
  },
};
