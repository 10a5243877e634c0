// A phone has no other tabs.

export const whenWrittenElsewhere = (_key: string, _listener: () => void): void => {};

export const inTurnWithTabs = <Result>(_name: string, work: () => Promise<Result>): Promise<Result> => work();
