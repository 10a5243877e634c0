/** Whether an answer leads elsewhere or already comes from elsewhere. Browsers hide a redirect, phones show it. */
export const isRedirected = ({ type, status, url }: Response, requestedUrl: string): boolean =>
  type === 'opaqueredirect' || (status >= 300 && status < 400) || (url !== '' && url !== requestedUrl);
