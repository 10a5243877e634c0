/** Runs slow work after the next frame, so that the screen responds first. */
export const afterFrame = (act: () => void): void => {
  requestAnimationFrame(() => setTimeout(act));
};
