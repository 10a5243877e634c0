import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, Text, type TextProps } from '@/ui/primitives';
import { WarningIcon } from '@/ui/primitives/icons';
import { spacing } from '@/ui/theme';

/** Says what has become of what a form asked for, where its fields stood. */
export const Headline = ({ children }: { children: ReactNode }) => (
  <Text role="headline" align="center" accessibilityLiveRegion="polite">
    {children}
  </Text>
);

interface NoteProps extends Pick<TextProps, 'accessibilityLiveRegion'> {
  children: ReactNode;
  centred?: boolean;
}

/** Explains what stands around it. */
export const Note = ({ children, centred = false, ...text }: NoteProps) => (
  <Text {...text} role="caption" tone="secondary" align={centred ? 'center' : undefined}>
    {children}
  </Text>
);

interface SignedLineProps {
  /** Nothing is drawn without it. */
  children: string | null;
  centred?: boolean;
}

/**
 * Says what went wrong with what was pressed above it, once something has. In the light scheme its text is as
 * dark as any other, so the sign is what tells it apart.
 */
export const Failure = ({ children, centred = false }: SignedLineProps) =>
  children ? (
    <View
      accessibilityRole="alert"
      accessibilityLiveRegion="assertive"
      style={[styles.line, centred && styles.centred]}
    >
      <Icon icon={WarningIcon} size={16} tone="danger" />
      <Text inLiveRegion role="caption" tone="danger" style={styles.text}>
        {children}
      </Text>
    </View>
  ) : null;

/**
 * Says what to know before going on: something is uncertain, or missing. The sign has the colour; words need
 * more contrast.
 */
export const UncertaintyNotice = ({ children, centred = false }: SignedLineProps) =>
  children ? (
    <View accessibilityLiveRegion="polite" style={[styles.line, centred && styles.centred]}>
      <Icon icon={WarningIcon} size={16} tone="warn" />
      <Text inLiveRegion role="caption" style={styles.text}>
        {children}
      </Text>
    </View>
  ) : null;

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing[1] },
  centred: { justifyContent: 'center' },
  text: { flexShrink: 1 },
});
