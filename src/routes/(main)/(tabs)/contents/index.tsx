import { useRouteFocused } from '@/core/navigation';
import { ContentsArchiveScreen } from '@/features/contents/ContentsArchiveScreen';

export default function ContentsArchiveRoute() {
  return <ContentsArchiveScreen focused={useRouteFocused()} />;
}
