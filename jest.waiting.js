// Tests of components wait this long for what they look for. One second, the default, is too short on a busy machine.
// Not in `jest.setup.js`: imported there, the library would not unmount the components after each test.
require('@testing-library/react-native').configure({ asyncUtilTimeout: 10_000 });
