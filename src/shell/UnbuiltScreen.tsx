import { useSegments } from 'expo-router';
import { EmptyState } from '@/ui/state';
import { goBack } from './goBack';

/** Stands where a screen will be, and says so. */
export function UnbuiltScreen({ title }: { title: string }) {
  const segments: string[] = useSegments();
  const isTab = segments[1] === '(tabs)' && segments.length < 4;
  return (
    <EmptyState
      fullscreen
      title={title}
      hint="此页面正在建设中"
      action={isTab ? undefined : { label: '返回', onPress: () => goBack() }}
    />
  );
}
