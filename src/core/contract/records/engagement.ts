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
  type Parsed,
  type Parser,
  record,
  text,
  typed,
} from '../parsers';
import type { DomainOperations } from './operationRecords';

/** Null when a count is unknown. */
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

/** Shown for users who have not chosen a name. */
const DEFAULT_NAME = '读者';

const commentFields = {
  id,
  /** Empty when the comment has been deleted. */
  body: or(text, ''),
  /** "visible" or "deleted". Any other value means that the comment is waiting for a review. */
  status: or(text, 'pending'),
  author: or(record({ id: or(id, ''), displayName: or(name, DEFAULT_NAME) }), {
    id: '',
    displayName: DEFAULT_NAME,
  }),
  createdAt: or(text, ''),
  /** The author can change the comment until then. */
  editableUntil: optional(text),
  likeCount: or(number, 0),
  likedByMe: or(flag, false),
  replyCount: or(number, 0),
};
const anyComment = record(commentFields);
/** A comment on a page, or a reply to one. */
export type PublicComment = Parsed<typeof anyComment>;

/** A visible comment without text is invalid. */
const comment: Parser<PublicComment> = (value) => {
  const read = anyComment(value);
  return read !== INVALID && read.status === 'visible' && !read.body ? INVALID : read;
};

/** A successful response means that the comment is stored, even if the response does not contain it. */
const writtenComment = record({ ...commentFields, id: or(id, '') });

const commentPage = record({ items: listOf(comment), nextCursor: cursor });
export type PublicCommentPage = Parsed<typeof commentPage>;

export type CommentOrder = 'hot' | 'new';
export type CommentReportReason = 'spam' | 'abuse' | 'misinfo' | 'other';

export interface NewComment {
  surface: PageRef['surface'];
  pageId: string;
  body: string;
  source: 'human';
  /** The comment to which this one replies. */
  parentId?: string;
}

export const engagementOperations = {
  getEngagementStats: {
    /** Page references, separated by commas. The response has one item for each of them, in the same order. */
    query: typed<{ refs: string }>(),
    response: record({ items: listOf(pageStats) }),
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
    response: commentPage,
  },
  /** Oldest first. */
  listCommentReplies: { query: typed<{ cursor?: string }>(), response: commentPage },
  createComment: { body: typed<NewComment>(), response: writtenComment },
  updateComment: { body: typed<{ body: string }>(), response: writtenComment },
  deleteComment: {},
  likeComment: {},
  unlikeComment: {},
  reportComment: {
    body: typed<{ reason: CommentReportReason; note?: string }>(),
    /** False when the report contains nothing new. */
    response: record({ accepted: flag }),
  },
  /** From then on, neither of the two users sees the other's comments. */
  blockPublicCommentAuthor: { response: record({ blocked: flag }) },
  unblockPublicCommentAuthor: {},
} satisfies DomainOperations;
