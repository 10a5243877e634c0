import AsyncStorage from '@react-native-async-storage/async-storage';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { createFeedPositions } from './feedPositions';

beforeEach(() => AsyncStorage.clear());

const store = (key: string, value: unknown) => AsyncStorage.setItem(key, JSON.stringify(value));
const stored = async () => JSON.parse((await AsyncStorage.getItem(DEVICE_KEYS.feedPositions)) ?? '{}');
const at = (playlistId: number, videoId: number) => ({ playlistId, videoId });

test('positions are loaded after a restart, and an invalid one does not affect the others', async () => {
  await store(DEVICE_KEYS.feedPositions, {
    1: at(1, 10),
    3: at(4, 40),
    '-1': at(-1, 5),
    5: { playlistId: 5 },
  });
  const positions = createFeedPositions();
  await positions.loadPlaylistPositions();
  expect([1, 3, 4, -1, 5].map((id) => positions.get(id)?.videoId)).toEqual([
    10,
    undefined,
    undefined,
    undefined,
    undefined,
  ]);
  await Promise.all([positions.savePlaylistPosition(at(2, 20)), positions.savePlaylistPosition(at(3, 30))]);
  expect(await stored()).toEqual({ 1: at(1, 10), 2: at(2, 20), 3: at(3, 30) });
});

test('the position that an older version of the app has stored is migrated once', async () => {
  await store(DEVICE_KEYS.feedPositions, { 1: at(1, 10), 2: at(2, 20) });
  await store(DEVICE_KEYS.formerFeedPosition, at(2, 21));
  const positions = createFeedPositions();
  await positions.loadPlaylistPositions();
  await positions.savePlaylistPosition(at(3, 30));
  expect(await stored()).toEqual({ 1: at(1, 10), 2: at(2, 21), 3: at(3, 30) });
  expect(await AsyncStorage.getItem(DEVICE_KEYS.formerFeedPosition)).toBeNull();
});

test('a position that is saved while the stored ones load is merged with them', async () => {
  await store(DEVICE_KEYS.feedPositions, { 1: at(1, 10), 2: at(2, 20) });
  await store(DEVICE_KEYS.formerFeedPosition, at(2, 21));
  const positions = createFeedPositions();
  const loading = positions.loadPlaylistPositions();
  const saving = positions.savePlaylistPosition(at(2, 22));
  expect(positions.get(2)).toEqual(at(2, 22));
  await Promise.all([loading, saving]);
  expect(positions.get(1)).toEqual(at(1, 10));
  expect(await stored()).toEqual({ 1: at(1, 10), 2: at(2, 22) });
});

test('if storage fails, positions are kept until the app ends', async () => {
  jest.mocked(AsyncStorage.getItem).mockRejectedValueOnce(new Error('full'));
  jest.mocked(AsyncStorage.setItem).mockRejectedValueOnce(new Error('full'));
  const positions = createFeedPositions();
  await positions.savePlaylistPosition(at(1, 10));
  expect(positions.get(1)).toEqual(at(1, 10));
  await positions.savePlaylistPosition(at(2, 20));
  expect(await stored()).toEqual({ 1: at(1, 10), 2: at(2, 20) });
});
