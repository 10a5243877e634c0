import { View } from 'react-native';
import { copyText } from '@/ui/settings/copyText';
import { spacing } from '@/ui/theme';
import { WaitingText } from './WaitingText';

interface LeftTextProps {
  text: string;
  onRemove: () => void;
}

/** What somebody was writing about something that is gone. It has nowhere to go, and can be copied. */
export const UndeliveredText = ({ text, onRemove }: LeftTextProps) =>
  text.trim() ? (
    <View style={{ padding: spacing.pageMargin }}>
      <WaitingText
        text={text}
        progress="你写的内容还没有发出，可以复制留用"
        actions={[
          { label: '复制', onPress: () => copyText(text) },
          { label: '移除', onPress: onRemove },
        ]}
      />
    </View>
  ) : null;
