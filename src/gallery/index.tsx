import { feed } from '@/features/videos/feed/feedSection';
import { playerControls } from '@/features/videos/player/controlsSection';
import { Gallery } from '@/ui/gallery/Gallery';
import { sections } from '@/ui/gallery/sections';
import { ToastHost } from '@/ui/toasts/ToastHost';
import { toasts } from '@/ui/toasts/toastSection';

export default function GalleryScreen() {
  return (
    <>
      <Gallery sections={[...sections, toasts, feed, playerControls]} />
      <ToastHost />
    </>
  );
}
