/*
 * Fills the running backend with generated content, so that its lists become as long as after
 * years of use. The addYearsOfContent control calls one helper after another, and these write into
 * the collections held by the shared State. Videos are copies of existing ones under new IDs,
 * dates and series. Notes are dated back from the oldest existing note, while notices and
 * conversations go back from a point thirty days before the state's current time.
 */
import type { Playlist } from '@/core/contract/playlists';
import { createAccount, findSampleUser } from '../accounts';
import { defineArea } from '../area';
import type { State } from '../state';
import { publishBooks } from './books';
import { comments } from './engagement/commentArea';
import { writeRemarks } from './engagement/sampleComments';
import { inbox } from './inbox/threads';
import { messaging } from './messaging/state';
import { createNote, notes } from './notes/noteArea';
import { publishVideos, videoFileUrl } from './videoArchive';
import { archive } from './videos';

const HOUR_MS = 60 * 60 * 1000;

const NOTES = 5000;
/**
 * Passed to addNotices as an argument, because the addNotifications control uses the same function
 * with a count of its own.
 */
const NOTICES = 3000;
const CONVERSATIONS = 800;
const VIDEOS = 2000;
const SERIES = 100;
const COMMENTS = 1000;
const BOOKS = 300;

const each = <Made>(count: number, make: (index: number) => Made): Made[] =>
  Array.from({ length: count }, (_, index) => make(index));

/** Every seventh video is members-only. */
function addVideos(state: State): void {
  // These arrays belong to the state, so they are changed in place below with push and sort. A new
  // array would not reach the state.
  const { videos, playlists } = archive(state);
  const series: Playlist[] = each(SERIES, (index) => ({
    id: 100 + index,
    roleIndex: 100 + index,
    nameZh: `第 ${index + 1} 季`,
    nameEn: `Season ${index + 1}`,
    isSerial: index % 2 === 0,
    colorToken: 'cold-blue',
    color: '#78dedc',
  }));
  // Picked before the generated videos are added. At least one must match: with an empty list, the
  // index modulo 0 is NaN and finds no sample.
  const samples = videos.filter(({ content, item }) => content && item.links.video);
  // Not relative to the current time: the order among the sample videos, which have fixed dates, stays the same. The
  // first six are newer than all samples.
  const newest = Math.max(...videos.map(({ item }) => Date.parse(item.publishedAt))) + 22 * HOUR_MS;
  // Each video is four hours older than the one before, so 2000 of them cover about 333 days.
  // Index 0 lies 22 hours after the newest existing video, index 5 two hours after it, and index 6
  // two hours before it.
  const more = each(VIDEOS, (index) => {
    // Samples are used in turn. Of the series, odd indexes take number 0, while even ones walk
    // through all hundred: index 2 takes number 1, and index 200 is back at 0. So the first series
    // gets 1010 videos and each other series 10.
    const sample = samples[index % samples.length] as (typeof samples)[number];
    // Half of the videos belong to the first series.
    const { id, nameZh, color, isSerial } = series[index % 2 ? 0 : (index / 2) % SERIES] as Playlist;
    const youtubeVideoId = `years-${String(index).padStart(5, '0')}`;
    const isForMembers = index % 7 === 0;
    return {
      ...sample,
      youtubeVideoId,
      item: {
        ...sample.item,
        id: 100_000 + index,
        title: `${sample.item.title}（${index + 1}）`,
        youtubeVideoId,
        access: isForMembers ? ('members' as const) : ('free' as const),
        links: {
          ...sample.item.links,
          video: isForMembers ? null : videoFileUrl(youtubeVideoId),
          script: null,
        },
        playlist: { id, nameZh, color, isSerial },
        episodeNumber: 0,
        publishedAt: new Date(newest - index * 4 * HOUR_MS).toISOString(),
      },
    };
  });
  playlists.push(...series);
  videos.push(...publishVideos(state.staticFiles, more));
  // The generated videos overlap the existing ones in time, so appending alone would break the
  // order, newest first.
  videos.sort((a, b) => Date.parse(b.item.publishedAt) - Date.parse(a.item.publishedAt));
}

function addNotes(state: State): void {
  const own = notes(state);
  const ownerId = findSampleUser(state.accounts, 'lin').id;
  // Needs at least one existing note, since Math.min of nothing is Infinity. The first new note is
  // an hour older than this, the last about 208 days.
  const oldest = Math.min(...[...own.values()].map(({ createdAt }) => createdAt));
  for (const note of each(NOTES, (index) =>
    createNote({
      ownerId,
      body: `第 ${index + 1} 条：写给以后的自己。`,
      createdAt: oldest - (index + 1) * HOUR_MS,
    }),
  ))
    own.set(note.id, note);
}

const startOf = (state: State) => state.now() - 30 * 24 * HOUR_MS;

/**
 * Notices are eight hours apart, counted back from thirty days ago: number 3 is a full day before
 * that point. A count of 0 adds nothing.
 */
function addNotices(state: State, count: number): void {
  const lin = findSampleUser(state.accounts, 'lin').id;
  const startedAt = startOf(state);
  for (let index = 1; index <= count; index += 1) {
    inbox(state).add(lin, {
      source: 'campaign',
      title: `每日一句：第 ${index} 天`,
      read: 1,
      createdAt: startedAt - index * 8 * HOUR_MS,
      messages: [{ bodyMd: `这是第 ${index} 天的一句话。` }],
    });
  }
}

function addConversations(state: State): void {
  const lin = findSampleUser(state.accounts, 'lin').id;
  const startedAt = startOf(state);
  const store = messaging(state);
  for (let index = 1; index <= CONVERSATIONS; index += 1) {
    const uniqueId = `reader_${index}`;
    const other = createAccount(
      {
        email: `${uniqueId}@people.example`,
        preferences: { displayName: `读者 ${index}` },
        profile: { uniqueId },
      },
      startedAt,
    );
    // The account is stored first, so that its ID can be resolved once the conversation refers to
    // it.
    state.accounts.set(other.id, other);
    const conversation = store.startConversation([lin, other.id]);
    // Conversations are 30 hours apart, so the 800th lies 1000 days before startedAt.
    const createdAt = startedAt - index * 30 * HOUR_MS;
    store.addMessage(conversation, other.id, { text: `你好，我是第 ${index} 位读者。`, createdAt });
    for (const participant of conversation.participants) participant.read = 1;
  }
}

function addComments(state: State): void {
  const page = 'archive:caomu-00048';
  const { all } = comments(state);
  // The minimum over the comments of the whole store, not just of this page.
  const oldest = Math.min(...[...all.values()].map(({ createdAt }) => createdAt));
  for (const comment of writeRemarks(page, COMMENTS, oldest)) all.set(comment.id, comment);
}

export const yearsArea = defineArea({
  handlers: {},
  controls: {
    /** Adds the content of some years of daily use: to the public lists, and to the account of 林间. */
    addYearsOfContent(state): void {
      addVideos(state);
      addNotes(state);
      addNotices(state, NOTICES);
      addConversations(state);
      addComments(state);
      publishBooks(state, BOOKS);
    },
    /** Adds this many notifications to the inbox of 林间. */
    addNotifications: addNotices,
  },
});
