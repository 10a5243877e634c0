/*
 * Serves comments on pages, with their replies, likes, reports and blocks. Handlers find comments
 * through visibleTo, which applies blocks and pending status, so a comment that a user cannot see
 * cannot be liked, reported or edited by that user either; lifting a block is the exception. Lists
 * then pass through pageOf and toPublic, which build the client's form. A new comment is checked,
 * stored and, if visible at once, announced to the parent's author through the inbox and the
 * messaging feed. The controls write to the same state without the checks for bans and rate.
 */
import { isDeepStrictEqual } from 'node:util';
import { COMMENT_RATE_LIMITS } from '@/core/contract/community';
import { ROOT_WEB_ORIGIN } from '@/core/contract/origins';
import { isPageRef, type PageRef, pageRefKey } from '@/core/contract/pageRef';
import type { PublicComment, PublicCommentPage } from '@/core/contract/records/engagement';
import { type Account, findSampleUser, SAMPLE_USERS, type SampleUser } from '../../accounts';
import { defineArea, defineState } from '../../area';
import { HttpProblem, invalid, notFound } from '../../problems';
import { requiredText } from '../../requiredText';
import type { State } from '../../state';
import { inbox } from '../inbox/threads';
import { messaging } from '../messaging/state';
import {
  COMMENT_AUTHORS,
  createComment,
  createSampleComments,
  type StoredComment,
  writeRemarks,
} from './sampleComments';

/**
 * The contract gives minutes and seconds, while createdAt and now are in milliseconds.
 */
const EDIT_WINDOW_MS = COMMENT_RATE_LIMITS.editWindowMinutes * 60_000;
const HOUR_MS = COMMENT_RATE_LIMITS.hourWindowSeconds * 1000;
const PAGE_SIZE = 20;
const MAX_PAGE_SIZE = 100;
const MAX_BODY = 1000;
/** A comment with a link is reviewed before other users see it. */
const NEEDS_REVIEW = /https?:|www\./i;

interface Block {
  by: string;
  author: string;
}

/**
 * The server starts with the sample comments, keyed by ID, and with one sample user already
 * banned, whose attempts to create or edit comments end in COMMENT_BANNED.
 */
export const comments = defineState(({ accounts, now }) => {
  const sampleUser = (who: SampleUser) => findSampleUser(accounts, who);
  const all = createSampleComments({ lin: sampleUser('lin'), zhou: sampleUser('zhou') }, now());
  return {
    all: new Map(all.map((comment) => [comment.id, comment])),
    blocks: [] as Block[],
    /** Account ID and comment ID of each report. */
    reports: new Set<string>(),
    banned: new Set([sampleUser('tang').id]),
  };
});

/** A user whose account will be deleted cannot comment. */
export const canComment = ({ id }: Account, { deletions }: State): boolean => !deletions.findActive(id);

/** The comments that a user can see, newest first. */
function visibleTo(user: Account | null, state: State): StoredComment[] {
  // A block works in both directions: if A blocks B, A does not see B's comments and B does not
  // see A's. For a guest, user?.id is undefined and matches no block, so nothing is hidden.
  // Deleted comments stay in the result, because listPublicComments may still need them as
  // parents; callers that do not want them have to filter by status.
  const { all, blocks } = comments(state);
  const hidden = new Set(
    blocks.flatMap(({ by, author }) => (by === user?.id ? [author] : author === user?.id ? [by] : [])),
  );
  // The filter yields a new array, so sorting it leaves the order of the Map alone. Callers may
  // likewise sort or reverse what they get.
  return [...all.values()]
    .filter(
      ({ author, status }) => !hidden.has(author.id) && (status !== 'pending' || author.id === user?.id),
    )
    .sort((a, b) => b.createdAt - a.createdAt);
}

/**
 * Counts what a guest would see, replies included, so the number is the same for each reader and
 * can exceed the number of top-level comments.
 */
export const countComments = (state: State, page: string): number =>
  visibleTo(null, state).filter((comment) => comment.page === page && comment.status === 'visible').length;

/**
 * Adds the fixed number of a sample comment to the likes of real accounts. As likedBy is a Set,
 * liking twice counts once.
 */
const likesOf = ({ likes, likedBy }: StoredComment) => likes + likedBy.size;

/**
 * The list in visible must be what this user can see, since replyCount is taken from it: replies
 * by blocked authors, and pending or deleted ones, are not counted. The body of a deleted comment
 * is emptied here, while the stored text remains.
 */
function toPublic(comment: StoredComment, user: Account | null, visible: StoredComment[]): PublicComment {
  const { id, author, status, createdAt, likedBy } = comment;
  return {
    id,
    author,
    status,
    body: status === 'deleted' ? '' : comment.body,
    createdAt: new Date(createdAt).toISOString(),
    editableUntil: new Date(createdAt + EDIT_WINDOW_MS).toISOString(),
    likeCount: likesOf(comment),
    likedByMe: user !== null && likedBy.has(user.id),
    replyCount: visible.filter(({ parentId, status: own }) => parentId === id && own === 'visible').length,
  };
}

/**
 * Each page starts with the last comment of the previous one, as after a new comment. The app has to drop the
 * duplicate.
 */
function pageOf(
  listed: StoredComment[],
  { query, caller, state }: { query: URLSearchParams; caller: Account | null; state: State },
): PublicCommentPage {
  // A missing cursor starts at 0. The cursor is a plain index into the list, so it refers to
  // whatever the list holds at the time of the next call.
  const from = Number(query.get('cursor') ?? 0);
  const limit = Number(query.get('limit') ?? PAGE_SIZE);
  if (!Number.isInteger(from) || from < 0) throw invalid({ cursor: 'is not known' });
  // With a limit of 1 the next cursor would equal the current one, and the client would never get
  // past that page.
  if (!Number.isInteger(limit) || limit < 2 || limit > MAX_PAGE_SIZE) throw invalid({ limit: '2 to 100' });
  const visible = visibleTo(caller, state);
  // With 45 comments and a limit of 20, the first page holds indexes 0 to 19 and returns cursor
  // 19, the second holds 19 to 38 and returns 38, and the third holds 38 to 44 and returns null.
  const next = from + limit;
  return {
    items: listed.slice(from, next).map((comment) => toPublic(comment, caller, visible)),
    nextCursor: next < listed.length ? String(next - 1) : null,
  };
}

function findComment(id: string, user: Account | null, state: State): StoredComment {
  // Hidden, pending and unknown comments give the same "not found" as deleted ones, so the answer
  // does not reveal that a comment exists.
  const comment = visibleTo(user, state).find((each) => each.id === id);
  if (!comment || comment.status === 'deleted') throw notFound('comment');
  return comment;
}

function findOwn(id: string, account: Account, state: State): StoredComment {
  const comment = findComment(id, account, state);
  // Reached just for comments that the account can see; for others findComment has already
  // answered 404 instead of 403.
  if (comment.author.id !== account.id)
    throw new HttpProblem(403, 'FORBIDDEN', 'only the author can do this');
  return comment;
}

/**
 * Called before creating and editing. Deleting and liking do not call it, so a banned user can
 * still remove their own comments.
 */
function rejectBannedUser(account: Account, state: State): void {
  if (comments(state).banned.has(account.id)) throw new HttpProblem(403, 'COMMENT_BANNED');
}

/** Notifies the author of a comment about a reply. Returns the ID of the notification's thread. */
function notifyOfReply({ parentId, page, author, body }: StoredComment, state: State): string | null {
  // Nobody is notified if the comment has no parent, if the parent's author has no account here,
  // as with sample authors, or if users reply to themselves.
  const parentAuthor = comments(state).all.get(parentId ?? '')?.author;
  if (!parentAuthor || !state.accounts.has(parentAuthor.id) || parentAuthor.id === author.id) return null;
  // The thread has to be added before the event is published, because the event carries its ID.
  // Pages whose key starts with "archive:" also get a button: "archive:caomu-00048" leads to
  // /archive/caomu-00048/. Other pages get the message alone.
  const { id: threadId } = inbox(state).add(parentAuthor.id, {
    title: `${author.displayName}回复了你的评论`,
    ...(page.startsWith('archive:') && {
      cta: { label: '去看看', target: `${ROOT_WEB_ORIGIN}/archive/${page.replace('archive:', '')}/` },
    }),
    messages: [{ bodyMd: body }],
  });
  messaging(state).feedOf(parentAuthor.id).publish('inbox.changed', { threadId });
  return threadId;
}

export const commentArea = defineArea({
  state: comments,
  handlers: {
    listPublicComments({ query, caller, state }) {
      const pageRef = { surface: query.get('surface'), pageId: query.get('pageId') };
      if (!isPageRef(pageRef)) throw invalid({ pageId: 'is not known' });
      const visible = visibleTo(caller, state);
      const hasReplies = ({ id }: StoredComment) => visible.some(({ parentId }) => parentId === id);
      const listed = visible.filter(
        (comment) =>
          comment.page === pageRefKey(pageRef) &&
          comment.parentId === null &&
          // A deleted comment is listed only while it has replies.
          (comment.status !== 'deleted' || hasReplies(comment)),
      );
      // The list arrives newest first and the sort is stable, so comments with equally many likes
      // stay newest first. Any sort value other than "new" orders by likes.
      if (query.get('sort') !== 'new') listed.sort((a, b) => likesOf(b) - likesOf(a));
      return pageOf(listed, { query, caller, state });
    },

    listCommentReplies({ param, query, caller, state }) {
      const replies = visibleTo(caller, state).filter(
        ({ parentId, status }) => parentId === param('commentId') && status !== 'deleted',
      );
      // visibleTo returns newest first, and replies are read in the order they were written.
      return pageOf(replies.reverse(), { query, caller, state });
    },

    createComment({ body, headers, account, state, now }) {
      if (!headers.get('idempotency-key')) throw invalid({ 'Idempotency-Key': 'is missing' });
      rejectBannedUser(account, state);
      const pageRef = { surface: body.surface, pageId: body.pageId };
      if (!isPageRef(pageRef)) throw invalid({ pageRef: 'is not known' });
      const page = pageRefKey(pageRef);
      const text = requiredText(body.body, 'body', MAX_BODY);
      // Replies are one level deep: a comment that has a parent itself cannot be replied to. A
      // parent that is deleted or hidden from this user ends in "not found".
      if (body.parentId && findComment(body.parentId, account, state).parentId) {
        throw invalid({ parentId: '只能回复评论' });
      }
      const { all } = comments(state);
      // Reads the whole Map rather than visibleTo, so deleted comments still count and deleting
      // one does not free a place.
      const recent = [...all.values()].filter(
        ({ author, createdAt, page: about }) =>
          author.id === account.id && about === page && createdAt > now - HOUR_MS,
      );
      if (recent.length >= COMMENT_RATE_LIMITS.perUserPerPagePerHour) {
        // A place becomes free when the oldest counted comment leaves the window. With a window of
        // one hour and a first comment 50 minutes ago, the client is told to wait 600 seconds.
        // Rounding up keeps it from retrying too early.
        const firstAt = Math.min(...recent.map(({ createdAt }) => createdAt));
        const retryAfterSeconds = Math.ceil((firstAt + HOUR_MS - now) / 1000);
        throw new HttpProblem(429, 'RATE_LIMITED', 'too many comments', { retryAfterSeconds });
      }
      const comment = createComment({
        page,
        parentId: body.parentId ?? null,
        author: { id: account.id, displayName: account.preferences.displayName ?? '读者' },
        body: text,
        status: NEEDS_REVIEW.test(text) ? 'pending' : 'visible',
        createdAt: now,
      });
      all.set(comment.id, comment);
      // A pending comment is not announced, as its parent's author cannot see it yet.
      if (comment.status === 'visible') notifyOfReply(comment, state);
      // The empty list gives a replyCount of 0, which is right for a comment that was just made.
      return toPublic(comment, account, []);
    },

    updateComment({ param, body, account, state, now }) {
      rejectBannedUser(account, state);
      const comment = findOwn(param('commentId'), account, state);
      // The window is already closed at the exact moment that editableUntil shows.
      if (now >= comment.createdAt + EDIT_WINDOW_MS) throw new HttpProblem(409, 'COMMENT_EDIT_WINDOW_CLOSED');
      comment.body = requiredText(body.body, 'body', MAX_BODY);
      return toPublic(comment, account, visibleTo(account, state));
    },

    deleteComment({ param, account, state }) {
      // The entry stays in the Map so that its replies keep their parent. Deleting it a second
      // time ends in "not found".
      findOwn(param('commentId'), account, state).status = 'deleted';
    },

    likeComment({ param, account, state }) {
      findComment(param('commentId'), account, state).likedBy.add(account.id);
    },
    unlikeComment({ param, account, state }) {
      findComment(param('commentId'), account, state).likedBy.delete(account.id);
    },

    reportComment({ param, body, account, state }) {
      if (!['spam', 'abuse', 'misinfo', 'other'].includes(body.reason)) throw invalid({ reason: 'unknown' });
      const { reports } = comments(state);
      const report = `${account.id} ${findComment(param('commentId'), account, state).id}`;
      // Has to be read before the report is added. The first report by an account returns true and
      // a repeated one false, whatever its reason.
      const accepted = !reports.has(report);
      reports.add(report);
      return { accepted };
    },

    blockPublicCommentAuthor({ param, account, state }) {
      const { author } = findComment(param('commentId'), account, state);
      if (author.id === account.id) throw invalid({ commentId: 'is your own' });
      comments(state).blocks.push({ by: account.id, author: author.id });
      return { blocked: true };
    },
    unblockPublicCommentAuthor({ param, account, state }) {
      const own = comments(state);
      // Looks in the Map directly, because visibleTo hides the comments of a blocked author from
      // the very user who wants to lift the block.
      const comment = own.all.get(param('commentId'));
      if (!comment) throw notFound('comment');
      const lifted = { by: account.id, author: comment.author.id };
      // Removes repeated entries of the same block too, but not a block that the other user has
      // set.
      own.blocks = own.blocks.filter((block) => !isDeepStrictEqual(block, lifted));
    },
  },
  controls: {
    /** Adds sample comments to a page. The newest one is from now. */
    fillWithComments(state, { pageRef, count }: { pageRef: PageRef; count: number }) {
      for (const comment of writeRemarks(pageRefKey(pageRef), count, state.now())) {
        comments(state).all.set(comment.id, comment);
      }
    },
    /** A sample author replies to the user's latest comment, and the user is notified. */
    answerComment(state, { to, text }: { to: SampleUser; text: string }): { threadId: string } {
      const { email } = SAMPLE_USERS[to];
      // The list is newest first, so the first match is the user's latest top-level comment.
      const [comment] = visibleTo(null, state).filter(
        ({ author, parentId }) => state.accounts.get(author.id)?.email === email && !parentId,
      );
      const [replyAuthor] = COMMENT_AUTHORS;
      if (!comment || !replyAuthor) throw notFound('comment');
      const reply = createComment({
        page: comment.page,
        parentId: comment.id,
        author: replyAuthor,
        body: text,
        createdAt: state.now(),
      });
      comments(state).all.set(reply.id, reply);
      const threadId = notifyOfReply(reply, state);
      if (threadId === null) throw notFound('author');
      return { threadId };
    },
    commentsOn: (state, pageRef: PageRef): Pick<StoredComment, 'body' | 'status' | 'parentId'>[] =>
      [...comments(state).all.values()]
        .filter(({ page }) => page === pageRefKey(pageRef))
        .map(({ body, status, parentId }) => ({ body, status, parentId })),
  },
});
