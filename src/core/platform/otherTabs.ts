/** A phone has no other tabs. */
export const whenWrittenElsewhere = (_key: string, _listener: () => void): void => {};
