import { Text } from '@/ui/primitives';

interface SafeMarkdownProps {
  markdown: string;
  /** Says whose words they are when they are read out. */
  accessibilityPrefix?: string;
}

/** What the assistant writes. */
export function SafeMarkdown({ markdown, accessibilityPrefix = '' }: SafeMarkdownProps) {
  return <Text accessibilityLabel={`${accessibilityPrefix}${markdown}`}>{markdown}</Text>;
}
