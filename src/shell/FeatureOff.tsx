import { EmptyState } from '@/ui/state';

/** What a page says while its feature is switched off in this release. */
export const FeatureOff = () => <EmptyState title="功能不可用" hint="该功能已在手机端下线" />;
