import { inject } from '@angular/core';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import type { PaymentBillingAccount } from '../../core/models/payment-billing-account';
import { settingsStore } from '../../core/settings/settings-store';
import { GuestError } from '../../core/util/failures';
import { FormService } from '../../core/util/form-service';
import { aliasedCardEntry, newCardEntry, oloPayCardEntry } from './billing-entries';
import type { PaymentMethodBase } from './payment-method-base';
import { SecureCardFields } from './secure-fields/secure-card-fields';

/** A card that a guest types in: who hosts its fields, whether it may be used, and its part of the order. */
export class NewCard {
  readonly secureFields: SecureCardFields;
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly formService = inject(FormService);
  private readonly holders = new Set<string>();

  constructor(private readonly method: PaymentMethodBase) {
    this.secureFields = new SecureCardFields(method);
  }

  /** The screen has an element for a hosted field. Pages stay in the navigation stack: it may be an earlier method's. */
  useHolder(field: 'card' | 'cvv', { dataset }: HTMLElement): void {
    const { method } = this;
    if (dataset['instanceId'] === method.id) this.holders.add(field);
    if (this.holders.size < 2 || !settingsStore.requirePCI || method.oloPay) return;
    // Not while the view is being drawn: the busy overlay above has been drawn already.
    queueMicrotask(() => {
      if (!method.currentPCI && !this.start(method.getPCIProvider())) method.initPCIByEnvironment();
    });
  }

  /** False for a product that we don't know. */
  start(product: string | undefined): boolean {
    if (product === 'OLO_CHECKOUT_JS') this.method.initializeOloCheckoutJs();
    else if (product === 'PCI_PROXY') this.method.initializePciProxy();
    else return false;
    return true;
  }

  /** Resolves once the card may be used. The checkout frame looks at it only when it places the order. */
  async check(): Promise<unknown> {
    const { method } = this;
    const form = method.creditCardForm!;
    method.isSubmitted = false;
    this.formService.dirtyForm(form);
    if (method.oloPay) {
      if (form.invalid) return Promise.reject(false);
      const answer = await method.oloPayRef.getPaymentMethod();
      if (!answer || !('object' in answer) || answer.object !== 'payment_method') return Promise.reject(answer);
      method.oloPayPayment = answer;
    } else if (method.currentPCI === 'PCI_PROXY') {
      const transaction = await this.secureFields.readCard();
      if (form.invalid) return Promise.reject(false);
      const tokens = await this.oloOrderingService.getTokenizedTransaction(transaction);
      method.tokenizedTransaction = tokens.find(({ transactionId }) => transactionId === transaction) ?? null;
    } else {
      return method.currentPCI && form.invalid ? Promise.reject(false) : true;
    }
    method.accept(this.entry());
    return true;
  }

  entry(): PaymentBillingAccount {
    const { creditCardForm, billingScheme, oloPay, oloPayPayment, currentPCI, tokenizedTransaction } = this.method;
    const card = newCardEntry(creditCardForm!.value, billingScheme);
    if (!oloPay && currentPCI !== 'PCI_PROXY') return card; // the card itself travels in the checkout frame
    if (oloPay && oloPayPayment) return oloPayCardEntry(card, oloPayPayment);
    if (!oloPay && tokenizedTransaction) return aliasedCardEntry(card, tokenizedTransaction);
    throw new GuestError('The card has not been read yet.');
  }
}
