import { useEffect } from 'react';
import { createStore, useStore } from 'zustand';

const RANKS = { app: 0, overlay: 1 } as const;

export type ToastLayerName = keyof typeof RANKS;

/** A mounted place that can show toasts. Only the top one does. */
export interface ToastLayer {
  key: number;
  rank: number;
}

export const toastLayerStore = createStore<{ layers: ToastLayer[] }>()(() => ({ layers: [] }));

let lastKey = 0;

export function nextToastLayerKey(): number {
  lastKey += 1;
  return lastKey;
}

const without = (layers: ToastLayer[], key: number) => layers.filter((layer) => layer.key !== key);

/** Returns the function that removes the layer. */
export function registerToastLayer(name: ToastLayerName, key: number): () => void {
  toastLayerStore.setState(({ layers }) => ({
    layers: [...without(layers, key), { key, rank: RANKS[name] }],
  }));
  return () => toastLayerStore.setState(({ layers }) => ({ layers: without(layers, key) }));
}

/** The layer with the highest rank, and among equals the newest one. */
export function topLayerKey(layers: ToastLayer[]): number | undefined {
  let top: ToastLayer | undefined;
  for (const layer of layers) {
    if (!top || layer.rank > top.rank || (layer.rank === top.rank && layer.key > top.key)) top = layer;
  }
  return top?.key;
}

export const useIsTopToastLayer = (key: number) =>
  useStore(toastLayerStore, (state) => topLayerKey(state.layers) === key);

/** The height of the field at the lower end of the active page. */
const bottomOffset = createStore(() => ({ height: 0 }));

export const useToastOffset = () => useStore(bottomOffset, ({ height }) => height);

/** Shows toasts above something of this height at the lower end of a page, while that page is active. */
export function useToastsAbove(height: number, isActive: boolean): void {
  useEffect(() => {
    if (!isActive) return;
    bottomOffset.setState({ height });
    return () => bottomOffset.setState({ height: 0 });
  }, [height, isActive]);
}
