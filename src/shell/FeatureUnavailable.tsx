import { EmptyState } from '@/ui/state';

/** Shown on a page whose feature is switched off in this release. */
export const FeatureUnavailable = ({ hint = '该功能已在手机端下线' }: { hint?: string }) => (
  <EmptyState title="功能不可用" hint={hint} />
);
