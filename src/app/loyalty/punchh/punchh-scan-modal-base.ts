import { type AfterViewInit, Directive, ElementRef, ViewChild, inject } from '@angular/core';
import { failureMessage } from '../../core/util/failures';

/** The camera element of a screen: reads barcodes, and rejects where camera or browser can't. */
export interface WebScanner {
  start(): Promise<unknown>;
  stop(): unknown;
}

/** Reads the barcode of a receipt in the browser. Closes with its code, or with "ERROR: " and the reason. */
@Directive()
export abstract class PunchhScanModalBase implements AfterViewInit {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @ViewChild('webScanner') webScanner?: WebScanner;

  async ngAfterViewInit(): Promise<void> {
    try {
      if (!this.webScanner) throw new Error('This screen has no scanner');
      await this.webScanner.start();
    } catch (failure) {
      await this.dismissModal(`ERROR: ${failureMessage(failure)}`);
    }
  }

  onValueChanges({ codeResult }: { codeResult: { code: string } }): Promise<void> {
    return this.dismissModal(codeResult.code);
  }

  async dismissModal(result?: string): Promise<void> {
    this.webScanner?.stop();
    // Asked by itself: the controller overlooks a dialog that is still opening, as this one is when the scanner fails.
    const dialog = this.host.closest('ion-modal');
    await dialog?.dismiss(result).catch(() => false); // it is closed already
  }
}
