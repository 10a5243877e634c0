import { ContentsSegmentBar } from '@/features/contents/ContentsSegmentBar';
import { ContentsNotesScreen } from '@/features/notes/ContentsNotesScreen';

export default function ContentsNotesRoute() {
  return <ContentsNotesScreen segmentBar={<ContentsSegmentBar active="notes" />} />;
}
