import { type ConfigPlugin, withAppDelegate } from 'expo/config-plugins';
import { addCode } from '../addCode';

/** Otherwise, an iPhone stores all responses on its disk, including private ones, and ignores the request's settings. */
const withoutDiskCache: ConfigPlugin = (config) =>
  withAppDelegate(config, (project) => {
    const begin = 'let delegate = ReactNativeDelegate()';
    const before = 'URLCache.shared = URLCache(memoryCapacity: 16 * 1024 * 1024, diskCapacity: 0)\n    ';
    return addCode(project, begin, { before });
  });

export default withoutDiskCache;
