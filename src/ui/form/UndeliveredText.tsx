import { View } from 'react-native';
import { copyText } from '@/ui/settings/copyText';
import { spacing } from '@/ui/theme';
import { UnsentTextCard } from './UnsentTextCard';

interface UndeliveredTextProps {
  text: string;
  onRemove: () => void;
}

/** Shows text that can no longer be sent, because what it was written for was deleted. The user can copy it. */
export const UndeliveredText = ({ text, onRemove }: UndeliveredTextProps) =>
  text.trim() ? (
    <View style={{ padding: spacing.pageMargin }}>
      <UnsentTextCard
        text={text}
        progress="你写的内容还没有发出，可以复制留用"
        actions={[
          { label: '复制', onPress: () => copyText(text) },
          { label: '移除', onPress: onRemove },
        ]}
      />
    </View>
  ) : null;
