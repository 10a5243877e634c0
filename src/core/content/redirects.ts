/** Whether the response is a redirect or the result of one. Browsers hide the redirect itself; phones return it. */
export const isRedirected = ({ type, status, url }: Response, requestedUrl: string): boolean =>
  type === 'opaqueredirect' || (status >= 300 && status < 400) || (url !== '' && url !== requestedUrl);
