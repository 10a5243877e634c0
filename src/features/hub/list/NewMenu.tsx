import type { AnchorRect } from '@/shell/conversation';
import { pushScreen } from '@/shell/openScreen';
import { MenuRow, Popover } from '@/shell/popover';
import { HeadsetIcon, UserPlusIcon } from '@/ui/primitives/icons';

interface NewMenuProps {
  anchor: AnchorRect;
  onClose: () => void;
  onSupport: () => void;
}

/** Whom to write to. */
export function NewMenu({ anchor, onClose, onSupport }: NewMenuProps) {
  const writeToSomebody = () => {
    onClose();
    pushScreen('MSG_DIRECTORY');
  };
  return (
    <Popover anchor={anchor} label="新建" width={180} align="end" onDismiss={onClose}>
      <MenuRow icon={UserPlusIcon} label="发起私信" onPress={writeToSomebody} />
      <MenuRow icon={HeadsetIcon} label="联系客服" onPress={onSupport} />
      <MenuRow label="取消" onPress={onClose} />
    </Popover>
  );
}
