import { Modal, type ModalProps } from 'react-native';
import { ToastOverlayHost } from '../toasts/ToastHost';

interface OverlayModalProps extends ModalProps {
  toastBottomOffset?: number;
}

/** The modal window of this app. It reaches under both system bars, and shows the toasts that are raised over it. */
export function OverlayModal({ children, toastBottomOffset, ...modal }: OverlayModalProps) {
  return (
    <Modal statusBarTranslucent navigationBarTranslucent {...modal}>
      {children}
      <ToastOverlayHost extraBottomOffset={toastBottomOffset} />
    </Modal>
  );
}
