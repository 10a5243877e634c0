/** A page has no say in what surrounds it. */
export function hideSystemBars(_isHidden: boolean): void {}
