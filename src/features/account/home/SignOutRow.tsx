import { useState } from 'react';
import { hasUnsentText } from '@/core/unsent';
import { SignOutDialog } from '@/features/me/SignOutDialog';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { DangerRow, SettingsGroup } from '@/ui/settings';

export function SignOutRow() {
  const [isAsking, setIsAsking] = useState(false);
  const [hasText, setHasText] = useState(false);
  const { run } = useSingleAction();
  const ask = async () => {
    setHasText(await hasUnsentText());
    setIsAsking(true);
  };
  return (
    <SettingsGroup>
      <DangerRow label="退出登录" onPress={() => run(ask)} />
      <SignOutDialog visible={isAsking} hasUnsentText={hasText} onClose={() => setIsAsking(false)} />
    </SettingsGroup>
  );
}
