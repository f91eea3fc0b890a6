import { inject } from '@angular/core';
import { Validators } from '@angular/forms';
import { EMPTY, type Subscription, catchError, debounceTime, distinctUntilChanged, from, switchMap } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { settingsStore } from '../../core/settings/settings-store';
import { FormService } from '../../core/util/form-service';
import { giftCardEntry } from './billing-entries';
import type { PaymentMethodBase } from './payment-method-base';

/** Asks the ordering service about a gift card that a guest has typed in: whether it needs a PIN, and what is left on it. */
export class GiftCardCheck {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly formService = inject(FormService);
  private running: Promise<unknown> | null = null;
  private goOn: (() => void) | null = null;

  constructor(private readonly method: PaymentMethodBase) {}

  /** Which cards have a PIN shows in their number. The rule counts from the next check of the form. */
  followCardNumber(): Subscription {
    const { giftCardForm, billingScheme } = this.method;
    return giftCardForm!
      .get('cardNumber')!
      .valueChanges.pipe(
        distinctUntilChanged(),
        debounceTime(500),
        switchMap((number) =>
          // Without an answer the present rule stays.
          from(this.oloOrderingService.binValidation(number ?? '', billingScheme!.id!)).pipe(catchError(() => EMPTY)),
        ),
      )
      .subscribe((needsPin) => {
        this.method.pin = needsPin;
        giftCardForm!.get('pin')!.setValidators(needsPin ? Validators.required : null);
      });
  }

  /** Resolves once the card counts. A second click while the service is asked waits for the same answer. */
  run(): Promise<unknown> {
    if (this.goOn && !this.method.captchaValue) this.method.captcha?.execute(); // closed without an answer
    this.running ??= this.check().finally(() => (this.running = null));
    return this.running;
  }

  /** The captcha's answer is there. */
  continue(): void {
    this.goOn?.();
    this.goOn = null;
  }

  private async check(): Promise<unknown> {
    const { method } = this;
    const form = method.giftCardForm!;
    this.formService.dirtyForm(form);
    if (form.invalid) return Promise.reject(false);
    if (method.isSubmitted) return method.billingAccount;

    if (settingsStore.enableGiftCardRecaptcha && !method.captchaValue && method.captcha) {
      method.captcha.execute();
      await new Promise<void>((resolve) => (this.goOn = resolve));
    }
    const values = { ...form.value };
    const control = form.get('cardNumber')!;
    const isTaken = (method.paymentList ?? []).some(
      ({ instance }) =>
        instance &&
        instance !== method &&
        instance.isGiftCard() &&
        instance.isSubmitted &&
        instance.billingAccount?.billingfields[0]?.value === values.cardNumber,
    );
    if (isTaken) {
      control.setErrors({ exists: true });
      return Promise.reject(false);
    }

    const answer = await this.oloOrderingService
      .giftCardBalance(
        method.basket?.id ?? '',
        values.cardNumber ?? '',
        values.pin ?? '',
        method.billingScheme!.id!,
        method.authentication,
        method.captchaValue,
      )
      .catch((failure: unknown) => {
        control.setErrors({ unchecked: true });
        throw failure;
      });
    if (!answer.success || answer.balance <= 0) {
      control.setErrors(answer.success ? { balance: true } : { invalid: true });
      return Promise.reject(answer);
    }
    method.giftCardData = answer;
    method.accept(giftCardEntry(values, method.billingScheme));
    return true;
  }
}
