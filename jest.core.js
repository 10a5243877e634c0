// The few parts of the device that logic needs when it is imported in Node.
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
jest.mock('expo-router/react-navigation', () => ({
  NavigationContext: require('react').createContext(undefined),
}));
jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);

// Node has this method, but the JavaScript engine of the phone does not.
delete Array.prototype.toSorted;
