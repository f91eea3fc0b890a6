import { registerPlugin } from '@capacitor/core';

/** Reads one barcode with the phone's camera. Browsers have `PunchhScanModalComponent` in its place. */
interface BarcodeScannerPlugin {
  scan(): Promise<{ text: string }>;
}

/** The camera's picture behind the page. */
interface QrScannerPlugin {
  /** Asks for the camera; rejects when the guest refuses it. */
  prepare(): Promise<void>;
  show(): Promise<void>;
  useBackCamera(): Promise<void>;
}

export const BarcodeScanner = registerPlugin<BarcodeScannerPlugin>('BarcodeScanner');
export const QrScanner = registerPlugin<QrScannerPlugin>('QRScanner');
