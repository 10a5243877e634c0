export * from './pendingLink';
export * from './rootBack';
export * from './screens';
export * from './tabs';
export * from './useAndroidRootBack';
export * from './useFocusedEffect';
export * from './useRouteFocused';
export * from './useScreenGuard';
