export type * from '@/core/contract/records/videos';
