import { useScreenGuard } from '@/core/navigation/useScreenGuard';
import { Page } from '@/shell/Page';
import { SessionPending } from '@/shell/session/SessionPending';
import { SignedOutState } from '@/shell/session/SignedOutState';
import { EmptyState } from '@/ui/state';
import { backToNotes } from './backToNotes';

/** Explains how to save excerpts. */
export function NotesCaptureScreen() {
  return (
    <Page title="采集" onBack={backToNotes}>
      <HowToCapture />
    </Page>
  );
}

function HowToCapture() {
  const { kind } = useScreenGuard('NOTES_CAPTURE');
  switch (kind) {
    case 'allow':
      return <EmptyState title="从正文里划选即可采集" hint="选中文字后在浮条上选择「摘录」。" />;
    case 'login-required':
      return <SignedOutState title="请先登录" hint="采集是账号内的私有能力。" reason="登录后采集摘录" />;
    case 'flag-off':
      return <EmptyState title="这项功能尚未开放" hint="正在开发中，开放后会在这里出现。" />;
    case 'waiting':
      return <SessionPending />;
  }
}
