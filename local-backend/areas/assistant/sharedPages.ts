/*
 * Answers requests for publicly shared conversations from a fixed list.
 */
import { defineArea } from '../../area';
import { notFound } from '../../problems';

/** Shared conversations. Null when one is no longer shared. */
const SNAPSHOTS = new Map([
  ['evening', { title: '给晚上留一段空白' }],
  ['untitled', { title: null }],
  ['withdrawn', null],
]);

export const sharedPageArea = defineArea({
  handlers: {
    getPublicConversationShare({ param }) {
      const snapshot = SNAPSHOTS.get(param('shareId'));
      // Compares with undefined, not for falsiness: a withdrawn share is null and is returned as a
      // normal result.
      if (snapshot === undefined) throw notFound('shared conversation');
      return snapshot;
    },
  },
});
