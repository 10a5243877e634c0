import { type RefAttributes, useState } from 'react';
import type { Text } from 'react-native';

/** A browser lays text out without a word, so the boxes of single characters are asked for. */
function indexUnder(element: HTMLElement, x: number, y: number): number {
  const { left, top } = element.getBoundingClientRect();
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  let index = 0;
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const { length } = node.textContent ?? '';
    const isBefore = (at: number) => {
      range.setStart(node, at);
      range.setEnd(node, at + 1);
      const box = range.getBoundingClientRect();
      return box.bottom <= top + y || (box.top <= top + y && box.right <= left + x);
    };
    let low = 0;
    let high = length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (isBefore(middle)) low = middle + 1;
      else high = middle;
    }
    if (low < length) return index + low;
    index += length;
  }
  return Math.max(0, index - 1);
}

function createTextHit() {
  let element: HTMLElement | null = null;
  const textProps: RefAttributes<Text> = {
    ref: (text) => {
      element = text as unknown as HTMLElement | null;
    },
  };
  return { textProps, indexAt: (x: number, y: number) => (element ? indexUnder(element, x, y) : 0) };
}

export function useTextHit() {
  const [hit] = useState(createTextHit);
  return hit;
}
