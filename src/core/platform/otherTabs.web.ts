/** Another tab has written or removed what the device keeps under this key. */
export const whenWrittenElsewhere = (key: string, listener: () => void): void =>
  addEventListener('storage', (event) => {
    if (event.key === key || event.key === null) listener();
  });

/** Runs the work while no other tab runs any of that name. A page without https has no locks. */
export const inTurnWithTabs = async <Result>(name: string, work: () => Promise<Result>): Promise<Result> =>
  navigator.locks ? navigator.locks.request(name, work) : work();
