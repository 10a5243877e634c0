import { OPERATION_DEFINITIONS, type OperationId } from '@/core/contract/registry';
import { SCREENS, type ScreenDefinition, type ScreenTab } from '@/core/navigation/screens';
import { SAMPLE_PEOPLE, type SamplePerson } from '../local-backend/accounts';
import { expect, test } from './app';
import { expectAccessible } from './support/accessibility';
import { signIn } from './support/signIn';

/** What stands for the variable part of an address, by the part before it. A screen is best shown with content. */
const SAMPLES: Record<string, string> = {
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
  'wiki/[slug]': 'pao-cha',
};

/** Of these the server makes up the names: the list, and what it calls them. */
const LISTS: Record<string, [OperationId, string]> = {
  'inbox/[threadId]': ['listInboxThreads', 'id'],
  'messages/[conversationRef]': ['listMessagingConversations', 'ref'],
  'notes/[noteId]': ['listNotes', 'id'],
};

/** Adds the first of each list to the samples. */
async function lookUp(backendUrl: string) {
  const ask = async (operationId: OperationId, init: RequestInit) =>
    (await fetch(backendUrl + OPERATION_DEFINITIONS[operationId].path, init)).json();
  const headersOf = async (person: SamplePerson) => {
    const body = JSON.stringify(SAMPLE_PEOPLE[person]);
    const { accessToken } = await ask('login', { method: 'POST', body });
    return { Authorization: `Bearer ${accessToken}` };
  };
  const deletion = await ask('getCurrentAccountDeletionRequest', { headers: await headersOf('shen') });
  SAMPLES['account-deletion/[requestId]'] = deletion.requestId;
  const headers = await headersOf('lin');
  for (const [part, [operationId, name]] of Object.entries(LISTS)) {
    SAMPLES[part] = (await ask(operationId, { headers })).items[0][name];
  }
  const [note] = (await ask('listNotes', { headers })).items;
  const orderedItems = [{ id: note.id, expectedVersion: note.contentVersion }];
  const bundle = await ask('createNotesAskAiDraft', {
    method: 'POST',
    headers: { ...headers, 'Idempotency-Key': 'look' },
    body: JSON.stringify({ mode: 'ids', orderedItems }),
  });
  SAMPLES['ask-ai/[bundleId]'] = bundle.bundleId;
}

function addressOf(route: string): string {
  const parts = route.split('/').filter((part) => !part.startsWith('('));
  const filled = parts.map((part, index) => {
    if (!part.startsWith('[')) return part;
    const sample = SAMPLES[`${parts[index - 1]}/${part}`];
    if (!sample) throw new Error(`${route} needs an entry in SAMPLES`);
    return encodeURIComponent(sample);
  });
  return filled.join('/') || '/';
}

const screens: ScreenDefinition[] = Object.values(SCREENS);
const addresses = (tab: ScreenTab, isPrivate: boolean) => [
  ...new Set(
    screens
      .filter((screen) => screen.tab === tab && (screen.authGuard === 'session') === isPrivate)
      .map(({ route }) => addressOf(route)),
  ),
];

for (const tab of new Set(screens.map((screen) => screen.tab))) {
  test(`a blind person can use the screens of "${tab}"`, async ({ backend, control, page }) => {
    test.setTimeout(5 * 60_000);
    const flags = [
      'developer_api_keys_ui',
      'ai_features',
      'conversation_public_share',
      'study_conversation_send',
    ];
    await control.setFlags(Object.fromEntries(flags.map((flag) => [flag, true])));
    await lookUp(backend.url);
    const look = async (address: string) => {
      await page.goto(address);
      await expect(page.getByText(/\S/).filter({ visible: true }).first()).toBeVisible();
      await expect(page.getByRole('progressbar')).toHaveCount(0);
      await expectAccessible(page);
    };
    for (const address of addresses(tab, false)) await look(address);
    const walled = addresses(tab, true);
    if (walled.length > 0) await signIn(page, 'lin');
    for (const address of walled) await look(address);
  });
}

test('while the assistant is switched off, every address of it says so and asks for nothing', async ({
  control,
  page,
}) => {
  await signIn(page, 'lin');
  // Nobody looks it up here: any will do.
  SAMPLES['ask-ai/[bundleId]'] ??= 'unknown';
  for (const { route, featureFlagGuard } of screens) {
    if (featureFlagGuard !== 'ai_features') continue;
    await page.goto(addressOf(route));
    await expect(page.getByText('功能不可用').filter({ visible: true })).toBeVisible();
    await expectAccessible(page);
  }
  const asked = (await control.requests()).map(({ path }) => path);
  const ofAssistant =
    /\/(v1\/conversations|models|page-chat|personas|public\/chat|research|ask-ai.*|study-.*)\b/;
  expect(asked.filter((path) => ofAssistant.test(path))).toEqual([]);
});
