import type { PageRef } from '../pageRef';
import {
  cursor,
  flag,
  INVALID,
  id,
  listOf,
  name,
  number,
  optional,
  or,
  orNull,
  type Read,
  type Reader,
  record,
  text,
  typed,
} from '../read';
import type { DomainOperations } from './operationRecords';

/** Null stands for a count that is not known. */
const pageStats = record({
  commentCount: orNull(number),
  likeCount: orNull(number),
  viewCount: orNull(number),
});

export interface EngagementEvent {
  pageRef: PageRef;
  kind: 'view' | 'like' | 'playlist_start' | 'playlist_episode';
  meta?: Record<string, number>;
}

/** Whoever has not given themselves a name. */
const NAMELESS = '读者';

const commentFields = {
  id,
  /** Empty once it is deleted. */
  body: or(text, ''),
  /** "visible" or "deleted"; anything else waits for a review. */
  status: or(text, 'pending'),
  author: or(record({ id: or(id, ''), displayName: or(name, NAMELESS) }), { id: '', displayName: NAMELESS }),
  createdAt: or(text, ''),
  /** Until when its author may change it. */
  editableUntil: optional(text),
  likeCount: or(number, 0),
  likedByMe: or(flag, false),
  replyCount: or(number, 0),
};
const anyComment = record(commentFields);
/** What somebody has written about a page, or an answer to that. */
export type PublicComment = Read<typeof anyComment>;

/** What is to be seen must say something. */
const comment: Reader<PublicComment> = (value) => {
  const read = anyComment(value);
  return read !== INVALID && read.status === 'visible' && !read.body ? INVALID : read;
};

/** What was sent has arrived, also when the answer does not repeat it. */
const writtenComment = record({ ...commentFields, id: or(id, '') });

const commentPage = record({ items: listOf(comment), nextCursor: cursor });
export type PublicCommentPage = Read<typeof commentPage>;

export type CommentOrder = 'hot' | 'new';
export type CommentReportReason = 'spam' | 'abuse' | 'misinfo' | 'other';

export interface NewComment {
  surface: PageRef['surface'];
  pageId: string;
  body: string;
  source: 'human';
  /** The comment that it answers. */
  parentId?: string;
}

export const engagementOperations = {
  getEngagementStats: {
    /** Page references joined by commas. Each has its item in the answer, in the same order. */
    query: typed<{ refs: string }>(),
    answer: record({ items: listOf(pageStats) }),
  },
  recordContentEngagementEvents: { body: typed<{ events: readonly EngagementEvent[] }>() },

  listPublicComments: {
    query: typed<{
      surface: PageRef['surface'];
      pageId: string;
      sort: CommentOrder;
      limit: number;
      cursor?: string;
    }>(),
    answer: commentPage,
  },
  /** Oldest first. */
  listCommentReplies: { query: typed<{ cursor?: string }>(), answer: commentPage },
  createComment: { body: typed<NewComment>(), answer: writtenComment },
  updateComment: { body: typed<{ body: string }>(), answer: writtenComment },
  deleteComment: {},
  likeComment: {},
  unlikeComment: {},
  reportComment: {
    body: typed<{ reason: CommentReportReason; note?: string }>(),
    /** False when there is nothing new in it. */
    answer: record({ accepted: flag }),
  },
  /** Neither of the two sees the other's comments from then on. */
  blockPublicCommentAuthor: { answer: record({ blocked: flag }) },
  unblockPublicCommentAuthor: {},
} satisfies DomainOperations;
