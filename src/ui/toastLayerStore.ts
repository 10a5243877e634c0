import { createStore, useStore } from 'zustand';

const RANKS = { app: 0, overlay: 1 } as const;

export type ToastLayerName = keyof typeof RANKS;

/** A mounted place that can draw toasts. Only the topmost one does. */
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

/** Returns the function that takes the layer away again. */
export function registerToastLayer(name: ToastLayerName, key: number): () => void {
  toastLayerStore.setState(({ layers }) => ({
    layers: [...without(layers, key), { key, rank: RANKS[name] }],
  }));
  return () => toastLayerStore.setState(({ layers }) => ({ layers: without(layers, key) }));
}

/** The highest rank, and among equals the one that was mounted last. */
export function topLayerKey(layers: ToastLayer[]): number | undefined {
  let top: ToastLayer | undefined;
  for (const layer of layers) {
    if (!top || layer.rank > top.rank || (layer.rank === top.rank && layer.key > top.key)) top = layer;
  }
  return top?.key;
}

export const useIsTopToastLayer = (key: number) =>
  useStore(toastLayerStore, (state) => topLayerKey(state.layers) === key);
