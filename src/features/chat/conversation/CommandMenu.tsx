import { CHAT_COMMAND_NAMES } from '@/core/contract/chatCommandNames';
import type { AnchorRect } from '@/shell/conversation';
import { MenuRow, Popover } from '@/shell/popover';

const WIDTH = 200;

interface CommandMenuProps {
  anchor: AnchorRect;
  text: string;
  onChangeText: (text: string) => void;
  onClose: () => void;
}

/** Puts a command in front of a question. It tells the assistant what to do with the text. */
export const CommandMenu = ({ anchor, text, onChangeText, onClose }: CommandMenuProps) => (
  <Popover anchor={anchor} label="快捷命令" width={WIDTH} onDismiss={onClose}>
    {CHAT_COMMAND_NAMES.map((command) => (
      <MenuRow
        key={command}
        label={`/${command}`}
        accessibilityLabel={`命令 ${command}`}
        onPress={() => {
          onChangeText(`/${command} ${text}`.trimEnd());
          onClose();
        }}
      />
    ))}
  </Popover>
);
