import { OPERATION_DEFINITIONS, type OperationId } from '@/core/contract/registry';
import { SAMPLE_USERS, type SampleUser } from '../../local-backend/accounts';

/**
 * Values for the parameters of addresses. A key is the last two segments of the route up to the parameter. With these
 * values, the screens have content.
 */
export const SAMPLES: Record<string, string> = {
  'archive/[videoId]': 'q7Rivr-Dusk',
  'chat/[conversationId]': 'quiet-evenings',
  'chat/[shareId]': 'evening',
  'ebooks/[slug]': 'tea-in-the-rain',
  '[slug]/[chapter]': '2',
  'engagement/[pageRef]': 'archive:q7Rivr-Dusk',
  'legal/[documentKey]': 'privacy',
  'link/[routeKey]': 'home',
  'notifications/[notificationId]': 'unknown',
  'personas/[slug]': 'jinglan',
  'profile/[uniqueId]': 'linjian_reads',
  'research/[researchJobId]': 'along-the-river',
  'scriptures/[slug]': 'zhi-shui',
  'videos/[videoId]': 'q7Rivr-Dusk',
  'wiki/[slug]': 'cha-hui',
};

/**
 * Records whose IDs are created by the server. Each ID is read from a list: the operation of the list, and the field
 * with the ID.
 */
const LISTS: Record<string, [OperationId, string]> = {
  'inbox/[threadId]': ['listInboxThreads', 'id'],
  'messages/[conversationRef]': ['listMessagingConversations', 'ref'],
  'notes/[noteId]': ['listNotes', 'id'],
};

/** Adds the first record of each list to the samples. */
export async function findSamples(backendUrl: string) {
  const request = async (operationId: OperationId, init: RequestInit) =>
    (await fetch(backendUrl + OPERATION_DEFINITIONS[operationId].path, init)).json();
  const headersOf = async (user: SampleUser) => {
    const body = JSON.stringify(SAMPLE_USERS[user]);
    const { accessToken } = await request('login', { method: 'POST', body });
    return { Authorization: `Bearer ${accessToken}` };
  };
  const deletion = await request('getCurrentAccountDeletionRequest', { headers: await headersOf('shen') });
  SAMPLES['account-deletion/[requestId]'] = deletion.requestId;
  const headers = await headersOf('lin');
  for (const [part, [operationId, name]] of Object.entries(LISTS)) {
    SAMPLES[part] = (await request(operationId, { headers })).items[0][name];
  }
  const [note] = (await request('listNotes', { headers })).items;
  const orderedItems = [{ id: note.id, expectedVersion: note.contentVersion }];
  const bundle = await request('createNotesAskAiDraft', {
    method: 'POST',
    headers: { ...headers, 'Idempotency-Key': 'look' },
    body: JSON.stringify({ mode: 'ids', orderedItems }),
  });
  SAMPLES['ask-ai/[bundleId]'] = bundle.bundleId;
}

/** Returns the address of a route. Its variable parts are filled with samples, so that the screen has content. */
export function addressOf(route: string): string {
  const parts = route.split('/').filter((part) => !part.startsWith('('));
  const filled = parts.map((part, index) => {
    if (!part.startsWith('[')) return part;
    const sample = SAMPLES[`${parts[index - 1]}/${part}`];
    if (!sample) throw new Error(`${route} needs an entry in SAMPLES`);
    return encodeURIComponent(sample);
  });
  return filled.join('/') || '/';
}
