/*
 * Takes a receipt number typed by hand, checks it in through the inherited `checkIn`, and tells
 * the outcome in an alert. The button goes through `submitBarcodeAndClose`, which holds `busy`
 * while `submitBarcode` runs. Success and failure both end with an empty field, ready for the next
 * number.
 */
import { type AfterViewInit, Component, type ElementRef, ViewChild } from '@angular/core';
import { ReactiveFormsModule, Validators } from '@angular/forms';
import { AlertContent } from '../../core/models/screens/alert-content';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { focusWhenPresented } from '../../ui/dialog/focus-when-presented';
import { CustomFormErrorComponent } from '../../ui/form-error/custom-form-error-component';
import { ScanReceiptPageBase } from './scan-receipt-page-base';

/**
 * Used both by the form's validators and by the cut in `onBarcodeChange`; the two must agree, or a
 * full number could never be valid.
 */
const BARCODE_LENGTH = 13;
const DIALOG_PAUSE = 250;

/** "Earn after you eat": the guest types the number below the barcode of a receipt. */
@Component({
  selector: 'custom-earn-point-modal',
  imports: [BusyDirective, CustomFormErrorComponent, DialogHeadComponent, ReactiveFormsModule],
  templateUrl: './custom-earn-point-modal-component.html',
  styleUrl: './custom-earn-point-modal-component.scss',
})
export class CustomEarnPointModalComponent extends ScanReceiptPageBase implements AfterViewInit {
  @ViewChild('earnPointTitle') earnPointTitle?: ElementRef<HTMLElement>;

  /** Absent while no receipt is under way. */
  protected busy?: Promise<void>;

  override createForm() {
    // The length validators let an empty value pass, so `required` is needed beside them.
    const length = [Validators.minLength(BARCODE_LENGTH), Validators.maxLength(BARCODE_LENGTH)];
    return this.formBuilder.group({
      barcodeNumber: ['', [Validators.required, ...length]],
      appCode: [''],
      locationId: [''],
    });
  }

  ngAfterViewInit(): void {
    focusWhenPresented(this.host, () => this.earnPointTitle?.nativeElement);
  }

  submitBarcodeAndClose(): void {
    // A second press during a check-in does nothing, so the same receipt isn't sent twice.
    if (this.busy || this.receiptForm.invalid) return;
    this.busy = this.submitBarcode().finally(() => (this.busy = undefined));
  }

  override async submitBarcode(): Promise<void> {
    if (!this.receiptForm.value.barcodeNumber) return this.formService.dirtyForm(this.receiptForm);
    let answer: { points_earned?: number };
    try {
      answer = await this.checkIn();
    } catch (failure) {
      // Runs after this method has resolved, so `busy` is already clear when the alert opens.
      setTimeout(() => this.handleErr(failure), DIALOG_PAUSE);
      return;
    }
    const points = `${answer.points_earned} points will be added to your account balance within 24 hours`;
    const alert = {
      title: `Success! ${points}`,
      description: ['Barcode Successfully Redeemed'],
      button: 'Close',
      // The number stays in the field until the alert calls back.
      callback: () => this.forgetBarcode(),
    };
    this.appStateActions.openAlertModal(new AlertContent(alert));
    // Not awaited, so a slow balance doesn't keep the form busy.
    void this.refreshPoints();
  }

  /** Keeps the digits, also of a number that was pasted with blanks. */
  onBarcodeChange(value: unknown): void {
    // "12345 67890 1234" becomes "1234567890123": blanks go first, then whatever exceeds 13
    // digits.
    const digits = String(value ?? '')
      .replace(/\D/g, '')
      .slice(0, BARCODE_LENGTH);
    // Patching only on a difference ends the round: the patched value comes back unchanged.
    if (digits !== value) this.receiptForm.patchValue({ barcodeNumber: digits });
  }

  override handleErr(failure: unknown): void {
    this.appStateActions.openAlertModalWith('Oops!', this.messageOf(failure), 'TRY AGAIN');
    this.forgetBarcode();
  }

  /** Without a complaint that the field is empty now. */
  private forgetBarcode(): void {
    // `reset` also marks the field pristine and untouched, which setting an empty value would not.
    this.receiptForm.get('barcodeNumber')!.reset('');
  }
}
