import { useState } from 'react';
import { callServer } from '@/core/callServer';
import { plainUniqueId } from '@/core/contract/typedText';
import { useDraftField } from '@/features/me/useDraftField';
import { Failure, Field, FieldButton } from '@/ui/form';
import { LATIN_CODE_FIELD } from '@/ui/form/fieldPresets';
import { useAction } from '@/ui/form/useAction';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { fieldError, uniqueIdProblem } from './completionRules';
import { checkProfileCompletion, updateCompletionUniqueId } from './profileCompletion';

const AFTER_LEAVING = { failed: '唯一 ID 没有保存', unclear: '唯一 ID 保存结果不确定' };

export function UniqueIdStep() {
  const { text, change, settle } = useDraftField('uniqueId');
  const [result, setResult] = useState<{
    checkedId: string;
    error: string | null;
    note: string | null;
  } | null>(null);
  const uniqueId = plainUniqueId(text);

  // A result is shown only while the field still contains the ID that was checked.
  const showResult = (error: string | null, note: string | null = null) =>
    setResult({ checkedId: uniqueId, error, note });
  const { error, note } = result?.checkedId === uniqueId ? result : { error: null, note: null };

  const onError = (failure: unknown) => showResult(fieldError(failure, 'uniqueId'));
  const check = useAction({ onError });
  const saving = useAction({ onError });

  async function verifyAvailability(): Promise<boolean> {
    const problem = uniqueIdProblem(uniqueId);
    showResult(problem);
    if (problem) return false;
    const { available, normalizedUniqueId, reason } = await callServer('getMessagingUniqueIdAvailability', {
      params: { uniqueId },
    });
    if (available) {
      showResult(null, `@${normalizedUniqueId ?? uniqueId} 可以使用，最终以保存结果为准。`);
      return true;
    }
    // The ID may be taken by this account: an earlier save may have succeeded without a response.
    if ((await checkProfileCompletion().catch(() => null)) === 'complete') return false;
    showResult(
      reason === 'cooldown' ? '账号仍在唯一 ID 修改冷却期。' : '请选择另一个唯一 ID。',
      '该唯一 ID 暂不可用。',
    );
    return false;
  }

  const save = () =>
    saving.run(async (withKey) => {
      if (!(await verifyAvailability())) return;
      await withKey(uniqueId, (key) => updateCompletionUniqueId(uniqueId, key));
      settle(text);
      // The field may contain the plain ID by now: see `onBlur`.
      settle(uniqueId);
    }, AFTER_LEAVING);

  return (
    <>
      <Text role="headline">唯一 ID</Text>
      <Text role="caption" tone="secondary">
        设置后他人可以用它精确搜索你；App 不会从邮箱或姓名自动生成。
      </Text>
      <Field
        label="唯一 ID"
        placeholder="7–30 位小写字母、数字或下划线"
        preset={LATIN_CODE_FIELD}
        value={text}
        onChangeText={change}
        // Not while typing: changing the field would interrupt an input method.
        onBlur={() => change(uniqueId)}
        onSubmit={save}
      />
      <FieldButton
        label="检查是否可用"
        busy={check.pending && '检查中…'}
        disabled={saving.pending}
        onPress={() => check.run(verifyAvailability)}
      />
      {note ? (
        <Text role="caption" tone="link" accessibilityLiveRegion="polite">
          {note}
        </Text>
      ) : null}
      <Failure>{error}</Failure>
      <ActionButton label="保存唯一 ID" busy={saving.pending && '保存中…'} onPress={save} />
    </>
  );
}
