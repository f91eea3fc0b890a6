import { inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import type { OloPayPaymentMethod } from '../../core/contracts/olo-pay-adapter';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import type { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import type { PciTokens } from '../../core/models/payment/pci-tokens';
import { GuestError } from '../../core/util/failures';
import { FormService } from '../../core/util/forms/form-service';
import { PATIENCE, inTime } from '../../core/util/in-time';
import { aliasedCardEntry, newCardEntry, oloPayCardEntry } from './billing-entries';
import type { OloPayRef } from './payment-references';
import type { CardProduct } from './secure-fields/secure-card-fields';

/** Who holds the number and the code that the guest has typed, and how it is asked for them. */
export type CardHolder =
  { product: 'OLO_PAY'; elements: OloPayRef } | { product: CardProduct | null; readCard(): Promise<string> };

/** A card that a guest types in: whether it may be used, and its part of the order. */
export class NewCard {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly formService = inject(FormService);
  private oloPayPayment: OloPayPaymentMethod | null = null;
  private tokenizedTransaction: PciTokens | null = null;

  /**
   * Rejects when the card can't be used. True once it has been read; false for the checkout frame, which looks at it only
   * when it places the order.
   */
  async check(form: FormGroup, holder: CardHolder): Promise<boolean> {
    this.formService.dirtyForm(form);
    const unread = new GuestError('The card could not be read.');
    if (holder.product === 'OLO_PAY') {
      if (form.invalid) return Promise.reject(false);
      const answer = await inTime(holder.elements.getPaymentMethod(), PATIENCE, unread);
      if (!answer || !('object' in answer) || answer.object !== 'payment_method') return Promise.reject(answer);
      this.oloPayPayment = answer;
      return true;
    }
    if (holder.product === 'PCI_PROXY') {
      const transaction = await holder.readCard();
      if (form.invalid) return Promise.reject(false);
      const tokens = await inTime(this.oloOrderingService.getTokenizedTransaction(transaction), PATIENCE, unread);
      this.tokenizedTransaction = tokens.find(({ transactionId }) => transactionId === transaction) ?? null;
      return true;
    }
    return holder.product && form.invalid ? Promise.reject(false) : false;
  }

  entry(form: FormGroup, { product }: CardHolder, scheme: BillingScheme | null | undefined): PaymentBillingAccount {
    const card = newCardEntry(form.value, scheme);
    if (product !== 'OLO_PAY' && product !== 'PCI_PROXY') return card; // the card itself travels in the checkout frame
    if (this.oloPayPayment) return oloPayCardEntry(card, this.oloPayPayment);
    if (this.tokenizedTransaction) return aliasedCardEntry(card, this.tokenizedTransaction);
    throw new GuestError('The card has not been read yet.');
  }
}
