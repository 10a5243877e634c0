/** A page cannot hide the bars of the browser. */
export function hideSystemBars(_isHidden: boolean): void {}
