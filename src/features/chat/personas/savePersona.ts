import { callServer } from '@/core/callServer';
import { isApiError } from '@/core/operations';
import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { fetchRecord, refetchUserRecords } from '@/core/userRecords';
import { NEW_PERSONA, type PersonaTexts, personaDrafts } from './personaDrafts';

interface PersonaToSave {
  /** Missing for a new one. */
  slug?: string;
  texts: PersonaTexts;
  /** The idempotency key. */
  key?: string;
}

const send = ({ slug, texts: { systemPrompt, ...others }, key }: PersonaToSave) =>
  slug === undefined
    ? callServer('createPersona', { body: { ...others, systemPrompt, delegationSafe: false }, key })
    : // What the server has of the prompt stays when nothing is written in its place.
      callServer('updatePersona', {
        params: { slug },
        body: systemPrompt ? { ...others, systemPrompt } : others,
        key,
      });

/** Saves an assistant. When the answer is lost, the list may tell that it has arrived; if not, this fails. */
export async function savePersona(userId: string, persona: PersonaToSave): Promise<void> {
  const { queryClient } = services();
  const { slug, texts } = persona;
  const before = queryClient.getQueryData(userQuery(userId, 'listPersonas').queryKey)?.personas;

  async function hasArrived() {
    // Nobody gets to see a prompt again.
    if (!before || (slug && texts.systemPrompt)) return false;
    const now = await fetchRecord(userId, 'listPersonas');
    return now?.personas.some(
      (each) =>
        each.name === texts.name &&
        each.description === texts.description &&
        (slug ? each.slug === slug : !before.some((known) => known.slug === each.slug)),
    );
  }

  try {
    await send(persona);
  } catch (error) {
    if (isApiError(error) || !(await hasArrived())) throw error;
  } finally {
    // Conversations say the name of who answers in them.
    const records = ['listPersonas', 'listConversations', 'getConversation', 'getPageChatOptions'] as const;
    refetchUserRecords(userId, ...records);
  }
}

/** What was written on while an assistant was being made is about that assistant, and not about the next new one. */
export async function handOnDraft(userId: string, { name, description }: PersonaTexts): Promise<void> {
  if (!personaDrafts.get(NEW_PERSONA)) return;
  const list = await fetchRecord(userId, 'listPersonas');
  const made = list?.personas.find((each) => each.name === name && each.description === description);
  const draft = personaDrafts.get(NEW_PERSONA);
  if (!made || !draft) return;
  personaDrafts.write(made.slug, { ...draft, savedName: name, savedDescription: description });
  personaDrafts.write(NEW_PERSONA, null);
}
