import { useState } from 'react';
import { Failure, Field, Form, Note } from '@/ui/form';
import { ConfirmDialog } from '@/ui/sheets/ConfirmDialog';
import { ActionButton } from '@/ui/state';
import type { IdentityCheck } from './identityChecks';
import type { AccountDeletionFlow } from './useAccountDeletion';
import type { ChosenIdentityCheck } from './useIdentityCheck';

const AT_SUBMISSION: Record<IdentityCheck, { note: string | null; dialog: string }> = {
  password: { note: null, dialog: '提交后进入 14 天宽限期，期间所有写操作会被拒绝。' },
  apple: {
    note: '提交时会打开 Apple 的原生验证，并使用全新的 nonce。',
    dialog: '确认后将先进行一次新的 Apple 验证。提交成功后进入 14 天宽限期。',
  },
  google: {
    note: '提交时会打开 Google 的原生验证，并使用全新的 nonce。',
    dialog: '确认后将先进行一次新的 Google 验证。提交成功后进入 14 天宽限期。',
  },
};

interface DeletionConfirmationProps {
  flow: AccountDeletionFlow;
  identityCheck: ChosenIdentityCheck;
}

export function DeletionConfirmation({ flow, identityCheck }: DeletionConfirmationProps) {
  const [isAsking, setIsAsking] = useState(false);
  const { note, dialog } = AT_SUBMISSION[identityCheck.method];

  async function submit() {
    setIsAsking(false);
    if (await flow.submit(identityCheck.method, identityCheck.password)) identityCheck.setPassword('');
  }

  return (
    <Form>
      <Note>输入「删除」以确认</Note>
      {note ? <Note>{note}</Note> : null}
      <Field
        label="输入删除以确认"
        placeholder="删除"
        value={flow.state.confirmText}
        onChangeText={flow.setConfirmText}
      />
      {flow.pending ? <Note>正在提交…</Note> : null}
      <Failure>{flow.state.error?.message ?? null}</Failure>
      {flow.canSubmit ? <ActionButton label="申请删除账号" onPress={() => setIsAsking(true)} /> : null}
      <ConfirmDialog
        visible={isAsking}
        title="确认删除账号"
        body={dialog}
        confirmLabel="提交删除申请"
        onConfirm={submit}
        onCancel={() => setIsAsking(false)}
      />
    </Form>
  );
}
