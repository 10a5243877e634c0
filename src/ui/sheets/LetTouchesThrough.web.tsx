import './closing.css';

/** Marks the element, for `closing.css`. Returns a function that removes the mark. */
export function markAsClosing(element: HTMLElement): () => void {
  element.dataset.closing = '';
  return () => {
    delete element.dataset.closing;
  };
}

/** React Native's windows are children of the body. */
const markWindow = (marker: HTMLElement | null) => {
  const window = marker?.closest<HTMLElement>('body > *');
  return window ? markAsClosing(window) : undefined;
};

export const LetTouchesThrough = () => <div hidden ref={markWindow} />;
