import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, Text, type TextProps } from '@/ui/primitives';
import { WarningIcon } from '@/ui/primitives/icons';
import { spacing } from '@/ui/theme';

/** The result of a form, shown in place of its fields. */
export const Headline = ({ children }: { children: ReactNode }) => (
  <Text role="headline" align="center" accessibilityLiveRegion="polite">
    {children}
  </Text>
);

interface NoteProps extends Pick<TextProps, 'accessibilityLiveRegion'> {
  children: ReactNode;
  centred?: boolean;
}

/** Explains what is shown beside it. */
export const Note = ({ children, centred = false, ...text }: NoteProps) => (
  <Text {...text} role="caption" tone="secondary" align={centred ? 'center' : undefined}>
    {children}
  </Text>
);

interface IconLineProps {
  /** Renders nothing while null. */
  children: string | null;
  centred?: boolean;
}

/**
 * Says why the action above it has failed. In the light scheme, only the icon makes it stand out, because its text is
 * as dark as any other.
 */
export const Failure = ({ children, centred = false }: IconLineProps) =>
  children ? (
    <View
      collapsable={false}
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
 * Warns that something is uncertain or missing. Only the icon has the warning colour, because text needs more contrast.
 */
export const UncertaintyNotice = ({ children, centred = false }: IconLineProps) =>
  children ? (
    <View
      collapsable={false}
      accessibilityLiveRegion="polite"
      style={[styles.line, centred && styles.centred]}
    >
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
