import { View } from 'react-native';
import { screenHref } from '@/core/navigation/screenHref';
import { isNotFound } from '@/core/operations';
import { goBack } from '@/shell/goBack';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { ServerView } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { CancelOrDeleteButton } from './CancelOrDeleteButton';
import { ManageCard } from './ManageCard';
import { ProgressCards } from './ProgressCards';
import { Report } from './Report';
import { copyOf, EXECUTION_COPY, PHASE_COPY, titleOf } from './statusCopy';
import { useResearchJob } from './useResearchJob';

interface ResearchJobBodyProps {
  researchJobId: string;
  /** Shown until the job is loaded. */
  placeholderTitle: string;
}

export function ResearchJobBody({ researchJobId, placeholderTitle }: ResearchJobBodyProps) {
  const { job: query, report, stream } = useResearchJob(researchJobId);
  const { data } = query;
  const placeholderStatus = isNotFound(query.error) ? undefined : '';
  return (
    <Page
      title={data ? titleOf(data) : placeholderTitle}
      subtitle={
        data
          ? `${copyOf(EXECUTION_COPY, data.status)} · ${copyOf(PHASE_COPY, data.phase)}`
          : placeholderStatus
      }
      onBack={() => goBack(screenHref('RESEARCH_LIST'))}
    >
      <ServerView query={query} loading="加载研究任务" failed={{ title: '任务打不开' }}>
        {(job) => (
          <PageScroll keyboardAvoiding>
            <ManageCard job={job} />
            <ProgressCards job={job} stream={stream} />
            {job.reportAvailable ? <Report query={report} title={titleOf(job)} /> : null}
            <View style={{ paddingHorizontal: spacing.pageMargin }}>
              <CancelOrDeleteButton job={job} />
            </View>
          </PageScroll>
        )}
      </ServerView>
    </Page>
  );
}
