import { useEffect } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { DoubleTapGuard } from '../press/DoubleTapGuard';
import { ignoreNextTapHere } from '../press/ignoredTaps';
import { ToastOverlayHost } from '../toasts/ToastHost';
import { useOpenWindow } from './openWindows';

interface OverlayModalProps extends Omit<ModalProps, 'onRequestClose'> {
  /** Called when the user goes back, or is taken to another page. */
  onRequestClose?: () => void;
  toastBottomOffset?: number;
}

/**
 * The app's modal window. It extends behind the system bars, and shows the toasts itself, because it covers those of
 * the page.
 */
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
      <ClosingGuard />
    </Modal>
  );
}

/** The window fades out before it is removed. Only then can a slow double tap reach the page below. */
function ClosingGuard() {
  useEffect(() => ignoreNextTapHere, []);
  return null;
}
