import { CameraView, useCameraPermissions } from 'expo-camera';
import { useEffect } from 'react';
import { AppState, Linking, Platform, StyleSheet } from 'react-native';

/** A browser without a reader of its own would fetch one from a foreign server. */
export const canScanCodes = Platform.OS !== 'web' || 'BarcodeDetector' in globalThis;

/** `granted` is undefined until the phone has answered. */
export function useCameraAccess() {
  const [permission, request, refresh] = useCameraPermissions();
  // The person may come back from the phone's settings.
  useEffect(() => {
    const changes = AppState.addEventListener('change', (state) => {
      if (state === 'active') refresh().catch(() => {});
    });
    return () => changes.remove();
  }, [refresh]);

  return {
    granted: permission?.granted,
    /** Once refused for good, only the phone's settings give it. */
    ask: async () => {
      if (permission?.canAskAgain === false) await Linking.openSettings();
      else await request();
    },
  };
}

/** Fills its place with the camera's picture and reports the QR codes in it, again and again. */
export const CodeScanner = ({ onCode }: { onCode: (code: string) => void }) => (
  <CameraView
    style={StyleSheet.absoluteFill}
    barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
    onBarcodeScanned={({ data }) => onCode(data)}
  />
);
