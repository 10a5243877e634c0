import type { RegistrationRequest } from '@/core/contract/records/auth';
import { isApiError } from '@/core/operations';
import { fieldNotesOf } from '@/ui/state/describeError';
import { HINTS } from '../authError';

type FieldName = keyof RegistrationRequest;

const FIELDS: readonly string[] = ['email', 'password', 'uniqueId', 'referralCode'] satisfies FieldName[];
const isField = (name: string | null): name is FieldName => name !== null && FIELDS.includes(name);

const FIELD_BY_CODE: Record<string, FieldName> = {
  EMAIL_TAKEN: 'email',
  REGISTER_UNIQUE_ID_TAKEN: 'uniqueId',
  REGISTER_UNIQUE_ID_INVALID: 'uniqueId',
  REGISTER_UNIQUE_ID_RESERVED: 'uniqueId',
  REFERRAL_INVALID: 'referralCode',
};

/** Returns what the server rejects about each field of the registration. */
export function describeFieldProblems(error: unknown): Partial<Record<FieldName, string>> {
  const field = isApiError(error) ? FIELD_BY_CODE[error.code] : undefined;
  if (field && isApiError(error)) return { [field]: HINTS[error.code] };
  return Object.fromEntries(
    fieldNotesOf(error).flatMap(({ field: name, note }) => (isField(name) ? [[name, note]] : [])),
  );
}
