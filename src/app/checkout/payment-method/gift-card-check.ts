import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { EMPTY, type Observable, catchError, debounceTime, distinctUntilChanged, from, switchMap } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import type { BillingSchemeAccount } from '../../core/models/payment/billing-scheme-account';
import type { GiftCardBalance } from '../../core/models/payment/gift-card-balance';
import type { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import type { User } from '../../core/models/guests/user';
import { settingsStore } from '../../core/settings/settings-store';
import { FormService } from '../../core/util/forms/form-service';
import { PATIENCE, inTime } from '../../core/util/in-time';
import { giftCardEntry } from './billing-entries';

/** The screen's proof that a person types, where the brand has one. */
export interface Captcha {
  execute(): void;
  reset(): void;
}

export interface GiftCardQuestion {
  form: FormGroup;
  scheme: BillingScheme;
  basketId: string;
  user: User | null;
  /** The gift cards that the page has already: the numbers of those typed in, and the guest's saved ones. */
  typedNumbers: unknown[];
  saved: BillingSchemeAccount[];
  captcha?: Captcha;
  captchaValue: string | null;
}

export interface TakenGiftCard {
  balance: GiftCardBalance;
  entry: PaymentBillingAccount;
}

/** Asks the ordering service about a gift card that a guest has typed in: whether it needs a PIN, and what is left on it. */
export class GiftCardCheck {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly formService = inject(FormService);
  private running: Promise<TakenGiftCard> | null = null;
  private goOn: ((captchaValue: string) => void) | null = null;

  /** Which cards have a PIN shows in their number. Says nothing when the service doesn't. */
  needsPin(numbers: Observable<string | null>, schemeId: number): Observable<boolean> {
    return numbers.pipe(
      distinctUntilChanged(),
      debounceTime(500),
      switchMap((number) =>
        from(this.oloOrderingService.binValidation(number ?? '', schemeId)).pipe(catchError(() => EMPTY)),
      ),
    );
  }

  /** Rejects when the card can't pay; the form then says why. A second click meanwhile waits for the same answer. */
  run(question: GiftCardQuestion): Promise<TakenGiftCard> {
    if (this.goOn) question.captcha?.execute(); // closed without an answer
    this.running ??= this.check(question).finally(() => (this.running = null));
    return this.running;
  }

  /** The captcha's answer is there. */
  continue(captchaValue: string): void {
    this.goOn?.(captchaValue);
    this.goOn = null;
  }

  private async check(question: GiftCardQuestion): Promise<TakenGiftCard> {
    const { form, scheme, basketId, user, typedNumbers, saved, captcha } = question;
    this.formService.dirtyForm(form);
    if (form.invalid) return Promise.reject(false);

    let { captchaValue } = question;
    if (settingsStore.enableGiftCardRecaptcha && !captchaValue && captcha) {
      captcha.execute();
      captchaValue = await new Promise<string>((resolve) => (this.goOn = resolve));
    }
    const values = { ...form.value };
    const number: string = values.cardNumber ?? '';
    const refuse = (error: string, failure: unknown = false): Promise<never> => {
      form.get('cardNumber')!.setErrors({ [error]: true });
      return Promise.reject(failure);
    };
    if (typedNumbers.includes(number)) return refuse('exists');

    const asked = this.oloOrderingService.giftCardBalance(
      basketId,
      number,
      values.pin ?? '',
      scheme.id!,
      user,
      captchaValue,
    );
    const balance = await inTime(asked, PATIENCE, new HttpErrorResponse({ status: 0 })).catch((failure: unknown) =>
      refuse('unchecked', failure),
    );
    if (!balance.success) return refuse('invalid', balance);
    if (balance.balance <= 0) return refuse('balance', balance);
    if (saved.some((account) => isSameCard(account, number, balance))) return refuse('exists');
    return { balance, entry: giftCardEntry(values, scheme) };
  }
}

/** Of a saved card we know only the last digits and what is left on it. */
function isSameCard(account: BillingSchemeAccount, number: string, { balance }: GiftCardBalance): boolean {
  const ending = account.cardsuffix?.trim().slice(-4);
  return !!ending && number.endsWith(ending) && account.balance?.balance === balance;
}
