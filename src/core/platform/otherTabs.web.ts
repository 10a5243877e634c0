/** Another tab has written or removed what the device keeps under this key. */
export const whenWrittenElsewhere = (key: string, listener: () => void): void =>
  addEventListener('storage', (event) => {
    if (event.key === key || event.key === null) listener();
  });
