import { Platform } from 'react-native';

/** The system's name and version; on Android the version is the API level. */
export const runningSystem = { os: Platform.OS, version: Platform.Version };
