import { StyleSheet, View } from 'react-native';
import { Surface, Text } from '@/ui/primitives';
import type { StateAction } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { TextLink } from './TextLink';
import { UncertaintyNotice } from './texts';

interface UnsentTextCardProps {
  text: string;
  /** What is happening to the text, such as "sending". */
  progress?: string;
  /** Why the text was not delivered, or why that is unknown. */
  caution?: string;
  actions?: readonly StateAction[];
}

/** Shows an unsent text above a field. It is not put into the field, because only the user changes what is in there. */
export const UnsentTextCard = ({ text, progress, caution, actions = [] }: UnsentTextCardProps) => (
  <Surface level="surface" radius="card" hairline="all" style={styles.card}>
    <Text role="callout" numberOfLines={2}>
      {text}
    </Text>
    {progress ? (
      <Text role="caption" tone="secondary" accessibilityLiveRegion="polite">
        {progress}
      </Text>
    ) : null}
    <UncertaintyNotice>{caution ?? null}</UncertaintyNotice>
    {actions.length > 0 ? (
      <View style={styles.actions}>
        {actions.map(({ label, onPress }) => (
          <TextLink key={label} role="caption" label={label} onPress={onPress} />
        ))}
      </View>
    ) : null}
  </Surface>
);

const styles = StyleSheet.create({
  card: { gap: spacing[1], paddingTop: spacing[2], paddingBottom: spacing[1], paddingHorizontal: spacing[3] },
  actions: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing[6] },
});
