import { useRouteFocused } from '@/core/navigation';
import { ContentsArchiveScreen } from '@/features/contents/archive/ContentsArchiveScreen';

export default function ContentsArchiveRoute() {
  return <ContentsArchiveScreen focused={useRouteFocused()} />;
}
