import { useFlag } from '@/core/services';
import { useDeepResearchAccess } from '@/features/chat/models';
import type { AnchorRect } from '@/shell/conversation';
import { pushScreen } from '@/shell/openScreen';
import { MenuRow, Popover } from '@/shell/popover';
import { HeadsetIcon, MicroscopeIcon, RobotIcon, UserPlusIcon } from '@/ui/primitives/icons';

interface NewMenuProps {
  anchor: AnchorRect;
  onClose: () => void;
  onSupport: () => void;
}

/** Starts a conversation or a research job. */
export function NewMenu({ anchor, onClose, onSupport }: NewMenuProps) {
  const hasAssistant = useFlag('ai_features');
  const hasResearch = useDeepResearchAccess().available;
  const opens = (screen: 'PERSONA_DIRECTORY' | 'MSG_DIRECTORY' | 'RESEARCH_LIST') => () => {
    onClose();
    pushScreen(screen);
  };
  return (
    <Popover anchor={anchor} label="新建菜单" width={220} align="end" onDismiss={onClose}>
      {hasAssistant ? (
        <MenuRow icon={RobotIcon} label="新建 AI 对话" onPress={opens('PERSONA_DIRECTORY')} />
      ) : null}
      <MenuRow icon={UserPlusIcon} label="发起私信" onPress={opens('MSG_DIRECTORY')} />
      <MenuRow icon={HeadsetIcon} label="联系客服" onPress={onSupport} />
      {hasResearch ? (
        <MenuRow icon={MicroscopeIcon} label="深度研究" onPress={opens('RESEARCH_LIST')} />
      ) : null}
      <MenuRow label="取消" onPress={onClose} />
    </Popover>
  );
}
