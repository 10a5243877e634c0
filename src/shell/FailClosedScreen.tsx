import type { ReactNode } from 'react';
import { DEFAULT_LANDING } from '@/core/navigation';
import { Page } from '@/shell/Page';
import { returnTo } from '@/shell/returnTo';
import { EmptyState } from '@/ui/state';

/**
 * Shown instead of a screen that is switched off, or whose content does not exist. The children can offer another way
 * to that content.
 */
export const FailClosedScreen = ({ children }: { children?: ReactNode }) => (
  <Page>
    <EmptyState
      title="此链接暂不支持在 App 内打开"
      action={{ label: '回到首页', onPress: () => returnTo(DEFAULT_LANDING) }}
    >
      {children}
    </EmptyState>
  </Page>
);
