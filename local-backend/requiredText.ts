import { isBlank } from '@/core/contract/typedText';
import { invalid } from './problems';

/** Returns the trimmed text. Throws when it is blank or too long. */
export function requiredText(value: unknown, field: string, limit: number): string {
  const text = optionalText(value, field, limit);
  if (!text) throw invalid({ [field]: '不能为空' });
  return text;
}

/** Returns the trimmed text, which may be empty. Throws when it is too long. */
export function optionalText(value: unknown, field: string, limit: number): string {
  const text = typeof value === 'string' && !isBlank(value) ? value.trim() : '';
  if (text.length > limit) {
    throw invalid({ [field]: `最多 ${limit} 个字，现在有 ${text.length} 个` });
  }
  return text;
}
