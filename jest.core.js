// The little of the device that plain logic meets when it is imported in Node.
jest.mock('react-native', () => ({ Platform: { OS: 'android', Version: 36 } }));
jest.mock('expo-constants', () => ({
  __esModule: true,
  default: {
    expoConfig: {
      version: '1.0.0',
      extra: {
        build: { environment: 'local', profile: 'development', buildId: 'test', gitRevision: 'test' },
      },
    },
  },
}));
jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);

// Node has them, the phone's engine does not.
for (const name of ['toSorted', 'toReversed', 'toSpliced']) delete Array.prototype[name];
