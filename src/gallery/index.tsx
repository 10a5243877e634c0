import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { feed } from '@/features/videos/feed/feedSection';
import { playerControls } from '@/features/videos/player/controlsSection';
import { Gallery } from '@/ui/gallery/Gallery';
import { sections } from '@/ui/gallery/sections';
import { ToastHost } from '@/ui/toasts/ToastHost';
import { toasts } from '@/ui/toasts/toastSection';

const queryClient = new QueryClient();

export default function GalleryScreen() {
  return (
    <QueryClientProvider client={queryClient}>
      <Gallery sections={[...sections, toasts, feed, playerControls]} />
      <ToastHost />
    </QueryClientProvider>
  );
}
