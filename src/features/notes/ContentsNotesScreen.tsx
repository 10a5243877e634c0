import type { ReactNode } from 'react';
import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ContentsNotesScreen(_props: { segmentBar: ReactNode }) {
  return <UnbuiltScreen title="摘录与笔记" />;
}
