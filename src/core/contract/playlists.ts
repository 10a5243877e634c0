/** A series of videos in the archive. */
export interface Playlist {
  id: number;
  /** The number that the archive gives to the series. Null for "其他", which has the videos without a series. */
  roleIndex: number | null;
  nameZh: string;
  nameEn: string;
  /** Whether its videos are numbered episodes. */
  isSerial: boolean;
  colorToken: string;
  color: string;
}

const series = (
  id: number,
  nameZh: string,
  nameEn: string,
  isSerial: boolean,
  colorToken: string,
  color: string,
): Readonly<Playlist> => ({ id, roleIndex: id, nameZh, nameEn, isSerial, colorToken, color });

const OTHERS: Readonly<Playlist> = {
  ...series(0, '其他', 'Others', false, 'lama', '#dbb293'),
  roleIndex: null,
};

export const PLAYLISTS: readonly Readonly<Playlist>[] = [
  series(1, '明远答问', 'Questions and Answers', false, 'peachy-feeling', '#d97757'),
  series(2, '静坐入门', 'First Steps in Sitting', true, 'emerald-oasis', '#629887'),
  series(3, '山居随笔', 'Notes from the Mountain', false, 'windstorm', '#6a9bcc'),
  series(4, '经典细读', 'Close Readings of the Classics', true, 'strawberry-field', '#f7827e'),
  series(5, '呼吸十二课', 'Twelve Lessons on Breathing', true, 'cold-blue', '#78dedc'),
  series(6, '寓言新讲', 'Old Fables Retold', true, 'somewhere-in-a-fairytale', '#d1a7e8'),
  series(7, '丝路行旅', 'Travels along the Silk Road', true, 'magic-carpet', '#827dbd'),
  series(8, '草木四时', 'Plants and Seasons', false, 'sage-sensation', '#b7e396'),
  series(9, '灯下短札', 'Letters by Lamplight', false, 'twilight-plum', '#9c5f8c'),
  series(10, '秋日对谈', 'Autumn Conversations', false, 'golden-hour', '#d9a02b'),
  OTHERS,
];

const byRole = new Map<unknown, Readonly<Playlist>>(
  PLAYLISTS.filter(({ roleIndex }) => roleIndex !== null).map((playlist) => [playlist.roleIndex, playlist]),
);

export const mapRoleToPlaylist = (role: unknown): Readonly<Playlist> => byRole.get(role) ?? OTHERS;

/** Whether the series was added after this version of the app was built. */
export const isFuturePlaylistRole = (role: unknown): boolean => Number.isInteger(role) && Number(role) > 10;
