import { useRouter, useSegments } from 'expo-router';
import { DEFAULT_LANDING } from '@/core/navigation';
import { EmptyState } from '@/ui/state';

/** Stands where a screen will be, and says so. */
export function UnbuiltScreen({ title }: { title: string }) {
  const router = useRouter();
  const segments: string[] = useSegments();
  const isTab = segments[1] === '(tabs)' && segments.length < 4;
  const goBack = () => (router.canGoBack() ? router.back() : router.replace(DEFAULT_LANDING));
  return (
    <EmptyState
      fullscreen
      title={title}
      hint="此页面正在建设中"
      action={isTab ? undefined : { label: '返回', onPress: goBack }}
    />
  );
}
