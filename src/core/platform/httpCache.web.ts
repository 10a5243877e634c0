// Browsers follow the `cache` option. An additional header would need the permission of other hosts.

export const disableHttpCache = (_headers: Headers): void => {};
export const revalidate = (_headers: Headers): void => {};
