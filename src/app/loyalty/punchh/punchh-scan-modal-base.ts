import { type AfterViewInit, Directive, ViewChild, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';

/** The camera element of a screen: reads barcodes, and rejects where camera or browser can't. */
export interface WebScanner {
  start(): Promise<unknown>;
  stop(): unknown;
}

/** Reads the barcode of a receipt in the browser. Closes with its code, or with "ERROR: " and the reason. */
@Directive()
export abstract class PunchhScanModalBase implements AfterViewInit {
  protected readonly modalController = inject(ModalController);

  @ViewChild('webScanner') webScanner?: WebScanner;

  async ngAfterViewInit(): Promise<void> {
    try {
      if (!this.webScanner) throw new Error('This screen has no scanner');
      await this.webScanner.start();
    } catch (failure) {
      await this.dismissModal(`ERROR: ${failure instanceof Error ? failure.message : failure}`);
    }
  }

  onValueChanges({ codeResult }: { codeResult: { code: string } }): Promise<void> {
    return this.dismissModal(codeResult.code);
  }

  async dismissModal(result?: string): Promise<void> {
    this.webScanner?.stop();
    await this.modalController.dismiss(result).catch(() => false); // it is closed already
  }
}
