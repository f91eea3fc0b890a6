/*
 * Turns a text into a QR image. Each change of an input starts a new asynchronous drawing, and the
 * template shows an image only once there is one. Drawings can overlap, so a result is kept only
 * while its text is still the current input.
 */
import { Component, Input, type OnChanges, inject } from '@angular/core';
import { LoggerService } from '../../../core/util/logger-service';

/** A code for the scanner at the till: `<app-qr-code [data]="code" />`. */
@Component({
  selector: 'app-qr-code',
  template: `
    @if (image) {
      <img [src]="image" [alt]="label" [width]="width" [height]="width" />
    }
  `,
  styles: `
    :host {
      display: block;
      aspect-ratio: 1;
    }

    img {
      width: 100%;
      height: auto;
      image-rendering: pixelated;
    }
  `,
  host: { '[style.max-width.px]': 'width' },
})
export class QrCodeComponent implements OnChanges {
  @Input({ required: true }) data?: string | null;
  @Input() label = 'QR code';
  @Input() width = 256;

  protected image = '';
  private readonly loggerService = inject(LoggerService).for('QrCodeComponent');

  ngOnChanges(): void {
    void this.draw(this.data);
  }

  private async draw(data?: string | null): Promise<void> {
    // Stays empty without data or after a failure, which takes the previous code off the screen
    // instead of leaving one that no longer matches.
    let image = '';
    // `ngOnChanges` doesn't wait for this promise, so a failed import has to be caught here too.
    try {
      const { default: qrcode } = await import('qrcode');
      const options = { errorCorrectionLevel: 'M', scale: 8, margin: 0, width: this.width } as const;
      if (data) image = await qrcode.toDataURL(data, options);
    } catch (failure) {
      this.loggerService.error('QR code not drawn', failure);
    }
    if (data === this.data) this.image = image; // else a newer code is on its way
  }
}
