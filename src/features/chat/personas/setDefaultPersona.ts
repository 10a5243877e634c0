import { userQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { keepRecord, readRecordNow, rereadUserRecords } from '@/core/userRecords';
import { updatePreferences } from '@/features/account/updatePreferences';

/**
 * Makes an assistant the one that answers this person by default. When the server has not said yes, its list has the
 * last word: "unconfirmed" if that names another one, "unknown" if it cannot be read.
 */
export async function setDefaultPersona(
  userId: string,
  slug: string,
): Promise<'done' | 'unconfirmed' | 'unknown'> {
  const { queryClient } = services();
  try {
    await updatePreferences({ defaultPersonaSlug: slug });
  } catch {
    rereadUserRecords(userId, 'getMe');
    const list = await readRecordNow(userId, 'listPersonas');
    if (!list) return 'unknown';
    return list.defaultPersonaSlug === slug ? 'done' : 'unconfirmed';
  }
  const list = queryClient.getQueryData(userQuery(userId, 'listPersonas').queryKey);
  if (list) keepRecord(userId, 'listPersonas', { ...list, defaultPersonaSlug: slug });
  rereadUserRecords(userId, 'getPageChatOptions');
  return 'done';
}
