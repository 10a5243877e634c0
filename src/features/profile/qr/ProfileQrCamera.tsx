import { StyleSheet } from 'react-native';

const camera = () => require('expo-camera') as typeof import('expo-camera');

export interface ProfileQrCameraProps {
  active: boolean;
  /** Called with an empty text when the user has chosen an image without a code. */
  onQrCode: (text: string) => void;
  /** Nothing can be scanned. `message` tells the user why. */
  onFailure: (message: string) => void;
}

/** Shows the camera's view, and scans it for QR codes. */
export function ProfileQrCamera({ active, onQrCode, onFailure }: ProfileQrCameraProps) {
  // Android cannot pause the camera: it stays on while its view is mounted.
  if (!active) return null;
  const { CameraView } = camera();
  return (
    <CameraView
      facing="back"
      barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
      onBarcodeScanned={({ type, data }) => {
        if (type === 'qr') onQrCode(data);
      }}
      onMountError={() => onFailure('相机打不开，可能正被其他应用使用')}
      style={StyleSheet.absoluteFill}
    />
  );
}
