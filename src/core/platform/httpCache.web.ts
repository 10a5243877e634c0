// A browser listens to the `cache` option, and asks other hosts about every header of ours.

export const disableHttpCache = (_headers: Headers): void => {};
export const revalidate = (_headers: Headers): void => {};
