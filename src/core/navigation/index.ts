export * from './rootBack';
export * from './screens';
export * from './tabs';
export * from './unclaimedLink';
export * from './useAndroidRootBack';
export * from './useRouteFocused';
export * from './useScreenGuard';
export * from './useWhileInFront';
