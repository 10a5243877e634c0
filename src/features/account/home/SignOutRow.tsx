import { useState } from 'react';
import { DangerRow, SettingsGroup } from '@/ui/settings';
import { ConfirmDialog } from '@/ui/sheets/ConfirmDialog';
import { signOut } from './signOut';

export function SignOutRow() {
  const [isAsking, setIsAsking] = useState(false);
  return (
    <SettingsGroup>
      <DangerRow label="退出登录" onPress={() => setIsAsking(true)} />
      <ConfirmDialog
        visible={isAsking}
        title="退出登录"
        body="退出后本机将清除登录状态与私有缓存。"
        confirmLabel="退出登录"
        onConfirm={() => {
          setIsAsking(false);
          signOut();
        }}
        onCancel={() => setIsAsking(false)}
      />
    </SettingsGroup>
  );
}
