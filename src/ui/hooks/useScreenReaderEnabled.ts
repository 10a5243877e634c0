import { useAccessibilitySetting } from './useAccessibilitySetting';

export const useScreenReaderEnabled = (): boolean => useAccessibilitySetting('screenReaderChanged') ?? false;
