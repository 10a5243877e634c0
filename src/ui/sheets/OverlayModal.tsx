import { useEffect } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { DoubleTapGuard } from '../press/DoubleTapGuard';
import { ignoreNextTapHere } from '../press/ignoredTaps';
import { lastTouch } from '../press/lastTouch';
import { ToastOverlayHost } from '../toasts/ToastHost';
import { LetTouchesThrough } from './LetTouchesThrough';
import { useOpenWindow } from './openWindows';

interface OverlayModalProps extends Omit<ModalProps, 'onRequestClose'> {
  /** Called when the user goes back, or is taken to another page. */
  onRequestClose?: () => void;
  /** The content is sliding away, and the window is removed afterwards. */
  isClosing?: boolean;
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
  isClosing = !visible,
  onRequestClose = () => {},
  ...modal
}: OverlayModalProps) {
  useOpenWindow(!isClosing, onRequestClose);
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
      {/* From the moment the window begins to close, a second tap would press the page below. */}
      <DoubleTapGuard key={isClosing ? 'closing' : 'open'} />
      <ClosingGuard isClosing={isClosing} />
      {isClosing && <LetTouchesThrough />}
    </Modal>
  );
}

/**
 * On phones, a closing window takes all touches until it is removed. Only then can a slow double tap reach the page
 * below. In a browser, the user may already have touched that page.
 */
function ClosingGuard({ isClosing }: { isClosing: boolean }) {
  useEffect(() => {
    const touch = lastTouch();
    return () => {
      if (!isClosing || lastTouch() === touch) ignoreNextTapHere();
    };
  }, [isClosing]);
  return null;
}
