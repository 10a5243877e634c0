import { type ReactNode, useState } from 'react';
import { ActionButton } from '@/ui/state';

const INITIAL_COUNT = 30;
const STEP = 60;

interface ExpandableListProps<Item> {
  items: readonly Item[];
  children: (items: readonly Item[]) => ReactNode;
}

/** Shows the first items, and more on request: hundreds of them would take seconds to render. */
export function ExpandableList<Item>({ items, children }: ExpandableListProps<Item>) {
  const [count, setCount] = useState(INITIAL_COUNT);
  const left = items.length - count;
  return (
    <>
      {children(items.slice(0, count))}
      {left > 0 ? (
        <ActionButton label={`显示更多（还有 ${left} 项）`} onPress={() => setCount(count + STEP)} />
      ) : null}
    </>
  );
}
