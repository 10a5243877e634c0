import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { ConfigError } from '@/core/config/buildConfig';
import { lightTheme } from '@/ui/theme';
import { FullPageNotice } from './FullPageNotice';
import { hideSplash } from './splash';

/** For developers: shown instead of the app when the build's configuration is invalid. */
export function ConfigDiagnosticsScreen({ error }: { error: ConfigError }) {
  useEffect(() => {
    hideSplash();
  }, []);
  return (
    <FullPageNotice>
      <Text style={styles.title}>构建配置无效</Text>
      <Text style={styles.text}>此构建的公开配置未通过校验，为安全起见应用不会启动。</Text>
      <View style={styles.issues}>
        {error.issues.map((issue) => (
          <Text key={issue} style={styles.issue}>
            {`• ${issue}`}
          </Text>
        ))}
      </View>
    </FullPageNotice>
  );
}

const { colors } = lightTheme;

const styles = StyleSheet.create({
  title: {
    alignSelf: 'stretch',
    fontSize: 22,
    lineHeight: 28,
    fontWeight: '700',
    color: colors['text.primary'],
  },
  text: { alignSelf: 'stretch', fontSize: 16, lineHeight: 24, color: colors['text.primary'] },
  issues: { alignSelf: 'stretch', gap: 4 },
  issue: { fontSize: 13, lineHeight: 18, color: colors['danger.icon'] },
});
