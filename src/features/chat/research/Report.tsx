import { View } from 'react-native';
import type { ResearchReport } from '@/core/contract/records/research';
import { Text } from '@/ui/primitives';
import { QueryStatus } from '@/ui/state';
import type { ServerQuery } from '@/ui/state/serverQuery';
import { Card } from './Card';

/** Room for the messages that are shown instead of a report. */
const MIN_HEIGHT = 200;

interface ReportProps {
  query: ServerQuery<ResearchReport>;
  /** The job's title, for a report that has none. */
  title: string;
}

export function Report({ query, title }: ReportProps) {
  const { data: report } = query;
  if (!report) {
    return (
      <View style={{ minHeight: MIN_HEIGHT }}>
        <QueryStatus
          query={query}
          loading="加载报告"
          failed={{ title: '报告尚未就绪', hint: '稍后再试。', canRetry: true }}
        />
      </View>
    );
  }
  return (
    <Card title={report.title || title}>
      <Text role="body" selectable>
        {report.markdown}
      </Text>
      <Text role="micro" tone="tertiary">{`来源 ${report.sources.length} 条`}</Text>
    </Card>
  );
}
