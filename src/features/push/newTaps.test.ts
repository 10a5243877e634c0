import AsyncStorage from '@react-native-async-storage/async-storage';

/** Starts the app as a new process. The device's storage stays the same. */
function startApp(): typeof import('./newTaps') {
  jest.resetModules();
  jest.doMock('@react-native-async-storage/async-storage', () => AsyncStorage);
  return require('./newTaps');
}

test('after many notifications and a restart, the latest ones do not open again', async () => {
  const before = startApp();
  const ids = Array.from({ length: 33 }, (_, index) => `notification ${index}`);
  for (const id of ids) expect(await before.isNewTap(id)).toBe(true);
  await new Promise(setImmediate);

  const after = startApp();
  for (const id of ids.slice(-32)) expect(await after.isNewTap(id)).toBe(false);
});
