import { type ConfigPlugin, withGradleProperties } from 'expo/config-plugins';

/** Allows 50 MB of storage on Android. The library's default limit is 6 MB. */
const withLargerStorage: ConfigPlugin = (config) =>
  withGradleProperties(config, (project) => {
    const key = 'AsyncStorage_db_size_in_MB';
    const others = project.modResults.filter((each) => each.type !== 'property' || each.key !== key);
    project.modResults = [...others, { type: 'property', key, value: '50' }];
    return project;
  });

export default withLargerStorage;
