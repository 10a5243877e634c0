import { services, useFlag } from '@/core/services';
import { pushScreen } from '@/shell/openScreen';
import { Page } from '@/shell/Page';
import { PageScroll } from '@/shell/PageScroll';
import { RequireSession } from '@/shell/session/RequireSession';
import { FixtureBanner } from '@/ui/FixtureBanner';
import { Form } from '@/ui/form';
import { InfoBlock } from '@/ui/settings';
import { ActionButton, ServerView } from '@/ui/state';
import { CurrentDeletion } from './CurrentDeletion';
import { DeletionConfirmation } from './DeletionConfirmation';
import { DeletionIdentityCheck } from './DeletionIdentityCheck';
import { deletionImpactLines } from './deletionFlow';
import { useAccountDeletion } from './useAccountDeletion';
import { useIdentityCheck } from './useIdentityCheck';

export const AccountDeleteScreen = () => (
  <Page title="删除账号" testID="ACCOUNT_DELETE">
    <RequireSession reason="登录后查看账号删除">
      <DeleteBody />
    </RequireSession>
  </Page>
);

const Impact = () => <InfoBlock title="删除账号后会发生什么" lines={deletionImpactLines()} />;

const DeleteBody = () => (useFlag('account_deletion') ? <Deletion /> : <DeletionExplainer />);

function Deletion() {
  const flow = useAccountDeletion();
  const identityCheck = useIdentityCheck();
  const { state, request } = flow;
  return (
    <ServerView query={request} loading="正在读取删除申请" failed={{ title: '暂时无法读取删除申请' }}>
      {(current) => (
        <PageScroll keyboardAvoiding>
          {services().config.profile === 'fixture' ? (
            <FixtureBanner label="FIXTURE · account_deletion preview" />
          ) : null}
          <Impact />
          {current ? <CurrentDeletion request={current} flow={flow} /> : null}
          {state.step === 'review-impact' ? (
            <Form>
              <ActionButton
                variant="quiet"
                label="先导出摘录与笔记"
                onPress={() => pushScreen('NOTES_EXPORTS')}
              />
              <ActionButton variant="quiet" label="我了解，继续" onPress={flow.beginReauth} />
            </Form>
          ) : null}
          {state.step === 'reauth-required' ? (
            <DeletionIdentityCheck flow={flow} identityCheck={identityCheck} />
          ) : null}
          {state.step === 'confirming' ? (
            <DeletionConfirmation flow={flow} identityCheck={identityCheck} />
          ) : null}
        </PageScroll>
      )}
    </ServerView>
  );
}

const DeletionExplainer = () => (
  <PageScroll>
    <Impact />
    <InfoBlock
      title="如何申请删除"
      lines={[
        '当前构建未包含账号删除能力，暂不提供提交按钮。',
        '可用构建中的流程：验证密码 → 查看影响 → 勾选确认 → 提交，14 天宽限期内可随时撤销。',
        '删除申请提交后可在公开状态页按请求号匿名查询进度（无需登录）。',
      ]}
    />
  </PageScroll>
);
