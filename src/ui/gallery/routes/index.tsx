import { feed } from '@/features/videos/feed/feedSection';
import { playerControls } from '@/features/videos/player/controlsSection';
import { ToastHost } from '@/ui/toasts/ToastHost';
import { toasts } from '@/ui/toasts/toastSection';
import { Gallery } from '../Gallery';
import { sections } from '../sections';

export default function GalleryScreen() {
  return (
    <>
      <Gallery sections={[...sections, toasts, feed, playerControls]} />
      <ToastHost />
    </>
  );
}
