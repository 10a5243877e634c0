import { Modal, type ModalProps } from 'react-native';
import { ToastOverlayHost } from '../toasts/ToastHost';

interface OverlayModalProps extends ModalProps {
  toastBottomOffset?: number;
}

/** The modal window of this app: toasts that are raised while it is open are seen in it. */
export function OverlayModal({ children, toastBottomOffset, ...modal }: OverlayModalProps) {
  return (
    <Modal {...modal}>
      {children}
      <ToastOverlayHost extraBottomOffset={toastBottomOffset} />
    </Modal>
  );
}
