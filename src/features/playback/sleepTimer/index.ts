export { AutoSleepTimerPicker } from './AutoSleepTimerPicker';
export { setAutoSleepMinutes, useAutoSleepMinutes } from './autoSleepTimerStore';
export { SLEEP_FADE_STEP_MS, SLEEP_FADE_STEPS, SLEEP_TICK_MS } from './createSleepTimer';
export { SleepTimerLifecycle } from './SleepTimerLifecycle';
export { SleepTimerPicker } from './SleepTimerPicker';
export { SleepTimerStatus } from './SleepTimerStatus';
export * from './sleepTimer';
export * from './sleepTimerStore';
export { useSleepTimer, useSleepTimerDeadline } from './useSleepTimer';
