import { Modal, type ModalProps } from 'react-native';
import { DoubleTapGuard } from '../press/DoubleTapGuard';
import { ToastOverlayHost } from '../toasts/ToastHost';
import { useOpenWindow } from './openWindows';

interface OverlayModalProps extends Omit<ModalProps, 'onRequestClose'> {
  /** Somebody goes back, or somewhere else. */
  onRequestClose?: () => void;
  toastBottomOffset?: number;
}

/** The modal window of this app. It reaches under both system bars, and shows the toasts that are raised over it. */
export function OverlayModal({
  children,
  toastBottomOffset,
  visible = true,
  onRequestClose = () => {},
  ...modal
}: OverlayModalProps) {
  useOpenWindow(visible, onRequestClose);
  return (
    <Modal
      statusBarTranslucent
      navigationBarTranslucent
      visible={visible}
      onRequestClose={() => onRequestClose()}
      {...modal}
    >
      {children}
      <ToastOverlayHost extraBottomOffset={toastBottomOffset} />
      <DoubleTapGuard />
    </Modal>
  );
}
