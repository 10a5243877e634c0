import { useEffect } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import type { ConfigError } from '@/core/config/buildConfig';
import { lightTheme } from '@/ui/theme';
import { hideSplash } from './splash';

/** For whoever made the build: nothing of the app starts on a configuration that is wrong. */
export function ConfigDiagnosticsScreen({ error }: { error: ConfigError }) {
  useEffect(() => {
    hideSplash();
  }, []);
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Text style={styles.title}>构建配置无效</Text>
      <Text style={styles.text}>此构建的公开配置未通过校验，为安全起见应用不会启动。</Text>
      {error.issues.map((issue) => (
        <Text key={issue} style={styles.issue}>
          {`• ${issue}`}
        </Text>
      ))}
    </ScrollView>
  );
}

const { colors, spacing } = lightTheme;

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors['bg.canvas'] },
  content: { flexGrow: 1, justifyContent: 'center', padding: spacing.pageMargin },
  title: { marginBottom: 12, fontSize: 22, lineHeight: 28, fontWeight: '700', color: colors['text.primary'] },
  text: { marginBottom: spacing[3], fontSize: 16, lineHeight: 24, color: colors['text.primary'] },
  issue: { marginBottom: 4, fontSize: 13, lineHeight: 18, color: colors['danger.icon'] },
});
