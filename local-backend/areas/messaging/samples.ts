/*
 * Fills a messaging store with invented people, chats and attachments, dated backwards from the
 * current time. Short script lines become message content, chats are built from those lines, and
 * read positions and flags are then adjusted for single participants. New accounts go into the
 * same account map in which the sample users lin and zhou are looked up. Building a chat marks
 * everything as read, so adjustments to it have to come afterwards.
 */
import { randomUUID } from 'node:crypto';
import { type Account, createAccount, findSampleUser, type SampleUser } from '../../accounts';
import { textContent } from '../../bytes';
import type { State } from '../../state';
import { mediaFile, mediaSize, mediaUrl } from '../../staticFiles';
import type { Conversation, MessagingStore, StoredAttachment, StoredMessage } from './messagingStore';
import {
  ANSWERS,
  GIVEN_NAMES,
  LAST_EVENING,
  LONG_LETTER,
  ROUTE_NOTES,
  SMALL_TALK,
  SURNAMES,
  TRANSCRIPTS,
} from './sampleTexts';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

const IMAGES = [
  'lake',
  'bamboo',
  'kite',
  'rain',
  'sunrise',
  'boat',
  'lanterns',
  'snow',
  'meadow',
  'dunes',
  'candle',
  'stars',
  'sea',
  'autumn',
  'pond',
];
/**
 * Indexed by voice number minus one: voice 1 lasts 7 seconds, voice 2 lasts 23.
 */
const VOICE_MS = [7000, 23_000];

type Content = Partial<Pick<StoredMessage, 'text' | 'attachments' | 'isRecalled'>>;

export function addSampleConversations(store: MessagingStore, state: Pick<State, 'accounts' | 'now'>): void {
  const { accounts, now } = state;
  const sampleUser = (who: SampleUser) => findSampleUser(accounts, who);

  // Registers the account at once, so that names, avatars and profiles can be looked up by the id
  // that conversations store.
  function createUser(
    displayName: string,
    uniqueId: string,
    profile: Partial<Account['profile']> = {},
  ): Account {
    const account = createAccount(
      {
        email: `${uniqueId}@people.example`,
        preferences: { displayName },
        profile: { uniqueId, ...profile },
      },
      now(),
    );
    accounts.set(account.id, account);
    return account;
  }

  // Builds an attachment as if it had already been uploaded and sent. The same object goes into
  // the store's map, where it is found by id, and into the returned message content.
  function attach(
    { ref }: Conversation,
    record: Pick<
      StoredAttachment['record'],
      'kind' | 'filename' | 'contentType' | 'sizeBytes' | 'durationMs'
    >,
    rest: Pick<StoredAttachment, 'content' | 'transcript'>,
  ): Content {
    const id = randomUUID();
    const attachment: StoredAttachment = {
      record: { id, state: 'ready', availability: 'ready', downloadable: true, ...record },
      ownerId: null,
      conversationRef: ref,
      isSent: true,
      ...rest,
    };
    store.attachments.set(id, attachment);
    return { attachments: [attachment] };
  }

  const image = (conversation: Conversation, name: string): Content =>
    attach(
      conversation,
      { kind: 'image', filename: name, contentType: 'image/jpeg', sizeBytes: mediaSize(name) },
      { content: mediaFile(name) },
    );

  function voice(conversation: Conversation, number: number): Content {
    const name = `voice-${number}.m4a`;
    const durationMs = VOICE_MS[number - 1];
    return attach(
      conversation,
      { kind: 'audio', filename: name, contentType: 'audio/mp4', sizeBytes: mediaSize(name), durationMs },
      { content: mediaFile(name), transcript: TRANSCRIPTS[number - 1] },
    );
  }

  function textFile(conversation: Conversation, filename: string, text: string): Content {
    // Built once, because the record needs the size in bytes, which for Chinese text differs from
    // the number of characters.
    const content = textContent(text);
    return attach(
      conversation,
      { kind: 'file', filename, contentType: 'text/plain', sizeBytes: content.size },
      { content: () => content },
    );
  }

  function contentOf(conversation: Conversation, line: string): Content {
    const [mark, ...rest] = line.split(' ');
    const name = rest.join(' ');
    switch (mark) {
      case '@picture':
        return image(conversation, name);
      case '@voice':
        return voice(conversation, Number(name));
      case '@file':
        return textFile(conversation, name, ROUTE_NOTES);
      case '@long':
        return { text: LONG_LETTER };
      case '@recalled':
        return { text: '…', isRecalled: true };
      default:
        return { text: line };
    }
  }

  /**
   * Creates a conversation in which both users write in turn. The last message is `agoMs` old, and each earlier one is
   * some minutes older than the next.
   */
  function createChat(
    users: [Account, Account],
    lines: (string | Content)[],
    agoMs: number,
    ref?: string,
  ): Conversation {
    const conversation = store.startConversation(
      users.map(({ id }) => id),
      undefined,
      ref,
    );
    lines.forEach((line, index) => {
      // Counts the messages that follow, so times and authors are fixed from the end. With three
      // lines and an `agoMs` of 20 minutes, the messages are 28, 24 and 20 minutes old. Each full
      // round of SMALL_TALK further back adds a gap of three days.
      const left = lines.length - 1 - index;
      const nights = Math.floor(left / SMALL_TALK.length);
      const createdAt = now() - agoMs - left * 4 * MINUTE_MS - nights * 3 * DAY_MS;
      const content = typeof line === 'string' ? contentOf(conversation, line) : line;
      // The last line has `left` 0 and so belongs to the first user of the pair; going back from
      // there the authors alternate.
      store.addMessage(conversation, users[left % 2]?.id ?? null, { ...content, createdAt });
    });
    // Everybody has read everything by default. Callers that want unread messages lower `read`
    // after this.
    for (const participant of conversation.participants) participant.read = lines.length;
    return conversation;
  }

  // Returns the participant object itself, so assignments to the result change the conversation.
  const meOf = ({ participants }: Conversation, { id }: Account) => {
    const participant = participants.find(({ accountId }) => accountId === id);
    if (!participant) throw new Error(`${id} takes no part`);
    return participant;
  };

  const [lin, zhou] = [sampleUser('lin'), sampleUser('zhou')];
  const weeks = [...SMALL_TALK, ...SMALL_TALK];
  createChat([zhou, lin], [...weeks, ...LAST_EVENING], 10 * HOUR_MS, 'zhouyou');

  const qing = createUser('苏晴', 'suqing_tea', {
    about: '总在泡茶，总会回信。',
    avatarUrl: mediaUrl('cover-2.jpg'),
  });
  let turn = 0;
  // The counter outlives the single call, so answers come in order and start again after the last
  // one.
  store.autoReplies.set(qing.id, () => ANSWERS[turn++ % ANSWERS.length] as string);
  const withQing = createChat(
    [qing, lin],
    ['在吗？', '在，水刚开。', '给我写点什么吧，我都会回。'],
    20 * MINUTE_MS,
    'suqing',
  );
  // Two of three messages are read, which leaves the last one, written by the other side, unread.
  meOf(withQing, lin).read = 2;

  // Images at both ends, and more than three pages without any in between.
  const yuan = createUser('顾远', 'guyuan_photo', {
    about: '拍河，拍雾，也拍早餐。',
    avatarUrl: mediaUrl('boat.jpg'),
  });
  // Starts empty and is filled below, because its authors and intervals follow another pattern
  // than those of createChat.
  const album = createChat([yuan, lin], [], 0, 'guyuan');
  const names = IMAGES.map((name) => `${name}.jpg`);
  const quiet = [...SMALL_TALK, ...SMALL_TALK, ...SMALL_TALK].slice(0, 105);
  // The last three images come first, then the texts, then the other twelve images. The newest
  // message is a day and seven minutes old, and each earlier one is seven minutes older.
  [...names.slice(12), ...quiet, ...names.slice(0, 12)].forEach((line, index, all) => {
    const content = line.endsWith('.jpg') ? image(album, line) : { text: line };
    const createdAt = now() - DAY_MS - (all.length - index) * 7 * MINUTE_MS;
    store.addMessage(album, index % 3 === 0 ? lin.id : yuan.id, { ...content, createdAt });
  });
  for (const participant of album.participants) participant.read = album.messages.length;
  meOf(album, lin).pinned = true;

  const withBookshop = createChat(
    [createUser('旧书店', 'jiushu_dian', { avatarUrl: mediaUrl('candle.jpg') }), lin],
    ['书给您留着了。', '谢谢！周末来取。', '@voice 2'],
    3 * DAY_MS,
  );
  meOf(withBookshop, lin).muted = true;
  // The voice message stays unread in a muted conversation.
  meOf(withBookshop, lin).read = 2;
  const old = createChat(
    [createUser('何川', 'hechuan_88'), lin],
    ['活动的照片发群里了。', '好，我去看。'],
    30 * DAY_MS,
  );
  meOf(old, lin).archived = true;
  const closed = createChat(
    [createUser('路过的人', 'luguo_ren'), lin],
    ['在吗？', '请问您是？', '没什么，随便问问。'],
    12 * DAY_MS,
  );
  // One side's block is enough to make `canReply` false for both.
  meOf(closed, lin).hasBlocked = true;
  createUser('初见', 'chujian_2026', { about: '刚来，还没有人给我写过信。' });
  createUser('不收私信的人', 'anjing_yidian', { initialDmAccess: 'nobody' });

  // Lin is the only participant here; the other side is the platform, which writes with a null
  // author and answers under the null key.
  const support = store.startConversation([lin.id], 'Quillspire 支持');
  store.autoReplies.set(null, () => '我们收到了，会在一个工作日内回复您。');
  for (const [authorId, text] of [
    [lin.id, '睡眠定时结束以后，音乐会自己再响起来吗？'],
    [null, '不会的。定时结束时音乐会慢慢变轻，然后停下，要再听需要您自己按播放。'],
  ] as const) {
    store.addMessage(support, authorId, { text, createdAt: now() - 5 * DAY_MS });
  }
  meOf(support, lin).read = 2;

  SURNAMES.flatMap((surname) => GIVEN_NAMES.map((name) => surname + name)).forEach((name, index) => {
    // Steps through the texts by seven, so that neighbouring chats don't simply show them in
    // sequence.
    const line = SMALL_TALK[(index * 7) % SMALL_TALK.length] as string;
    const stranger = createUser(name, `reader_${1000 + index}`);
    const conversation = createChat([stranger, zhou], [line], (index + 1) * HOUR_MS);
    // The only message comes from the stranger, so each of these chats has one unread message for
    // zhou. The first is an hour old, the next two hours, and so on.
    meOf(conversation, zhou).read = 0;
  });
}
