import { inject } from '@angular/core';
import { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import { Basket } from '../../../models/basket/basket';
import { BasketProduct } from '../../../models/basket/basket-product';
import type { CustomFieldValue } from '../../../models/basket/custom-field-value';
import type { DigitalWalletPayment } from '../../../models/payment/digital-wallet-payment';
import { LastSessionOrder } from '../../../models/orders/last-session-order';
import type { Order } from '../../../models/orders/order';
import type { OrderSubmission } from '../../../models/payment/order-submission';
import type { PaymentBillingAccount } from '../../../models/payment/payment-billing-account';
import type { Restaurant } from '../../../models/stores/restaurant';
import { settingsStore } from '../../../settings/settings-store';
import { failureKind, failureNumber, failureStatus } from '../../../util/failures';
import { EventStateActions } from '../../event-state-actions';
import { ORDER_PLACED } from './basket-operations';
import { OperationGroup } from '../operation-group';
import { placedOrderOf } from './placed-order';

/** How often, and how many milliseconds apart, a bag is looked at whose payment is under way without an answer. */
const LOOKS = 12;
const BETWEEN_LOOKS = 1500;

/** An `OrderSubmission`, or a wallet's record with the same payer fields. */
export type PaymentSubmission = Partial<OrderSubmission> & Pick<DigitalWalletPayment, 'cardnumber' | 'digitalwallet'>;

/** Placing the order, and what the guest tells the store about it afterwards. */
export class CheckoutOperations extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);

  private running: Promise<Order> | null = null;

  /** A second call while an order is being placed gives that order: nobody pays twice. */
  checkout(submission: PaymentSubmission, submit?: () => Promise<Order>): Promise<Order> {
    this.running ??= this.placeOrder(submission, submit).finally(() => (this.running = null));
    return this.running;
  }

  async submitManualFire(order: Order | string, mode?: string, values?: CustomFieldValue[]): Promise<Order> {
    try {
      const fired = await this.oloOrderingService.submitManulFire(order, mode, values);
      this.readRecentOrders();
      return fired;
    } catch (failure) {
      this.report(failure);
      throw failure;
    }
  }

  async sendCurbsideArrivalEventToAPI(order: Order | string): Promise<void> {
    try {
      const arrived = await this.oloOrderingService.submitUserArrived(order);
      const known = this.state.curbsideArrivalOrders;
      if (Array.isArray(known) && !known.some(({ oloid }) => oloid === arrived.oloid)) {
        this.facade.dispatch('CURBSIDE_ARRIVAL_ORDERS', [...known, arrived]);
      }
      this.readRecentOrders();
    } catch (failure) {
      throw this.report(failure);
    }
  }

  private async placeOrder(submission: PaymentSubmission, submit?: () => Promise<Order>): Promise<Order> {
    const user = this.state.authentication;
    // into the given record: the caller's own submit function sends it too
    if (user) Object.assign(submission, { authtoken: user.authtoken, usertype: 'user' });
    const { selectedLocation } = this.state;
    let last: LastSessionOrder;
    try {
      last = await this.changes.order(async (basket) => {
        const sent = submit ? submit() : this.oloOrderingService.multiplePayments(basket, submission);
        const order = await sent.catch((failure: unknown) => this.orderDespite(failure, basket));
        const store = selectedLocation?.id === basket.vendorid ? selectedLocation : basket.restaurant;
        return lastOrder(basket, store, submission, order);
      });
    } catch (failure) {
      await this.facade.validateBasket().catch(() => {
        // the basket was read anew; why the order was refused matters more
      });
      throw this.report(failure);
    }
    this.facade.dispatch('SET_LAST_SESSION_ORDER', last);
    await this.afterOrder(last);
    return last.orderResponse!;
  }

  /** The order of a submission that seemed to fail, when the bag turns out to be ordered; else the failure stands. */
  private async orderDespite(failure: unknown, basket: Basket): Promise<Order> {
    const mayBePlaced = failureKind(failure) !== 'refusal' || failureNumber(failure) === ORDER_PLACED;
    if (!mayBePlaced || !(await this.isPlaced(basket))) throw failure;
    const user = this.state.authentication;
    const recent = user ? await this.oloOrderingService.recent(user, true).catch(() => []) : [];
    return placedOrderOf(basket, recent);
  }

  /** An ordered bag can't be read any more. One whose payment is still under way can be read, but not checked. */
  private async isPlaced(basket: Basket): Promise<boolean> {
    const isClosed = (request: Promise<Basket>) =>
      request.then(
        () => false,
        (failure: unknown) => failureNumber(failure) === ORDER_PLACED,
      );
    for (let look = 0; look < LOOKS; look++) {
      if (await isClosed(this.oloOrderingService.getBasket(basket, true))) return true;
      if (!(await isClosed(this.oloOrderingService.validate(basket)))) return false;
      await new Promise((resolve) => setTimeout(resolve, BETWEEN_LOOKS));
    }
    return false;
  }

  /** The order is placed: nothing that fails from here on may look like a failed order. */
  private async afterOrder(last: LastSessionOrder): Promise<void> {
    if (settingsStore.sessionm && this.state.authenticationOauth) inBackground(this.facade.getSessionMUser());
    await this.facade.refreshQuorvaUser().catch(async (failure: unknown) => {
      if (failureStatus(failure) === 401) await this.facade.clearAuthentication(true).catch(ignored);
    });
    // A session that turns out to be over takes all of the guest's along, but they have paid and must see their order.
    if (!this.state.lastSessionOrder) this.facade.dispatch('SET_LAST_SESSION_ORDER', last);
    if ((settingsStore.punchh || settingsStore.par) && this.state.authentication) {
      inBackground(this.facade.getWalletRewards());
      inBackground(this.facade.getPurchasableRewards());
    }
    this.facade.viewedConfirmationPage(false);
    this.eventStateActions.setRWGToken(null);
  }

  private readRecentOrders(): void {
    if (this.state.authentication) inBackground(this.facade.getRecentOrders(true));
  }
}

function lastOrder(basket: Basket, store: Restaurant | null | undefined, submission: PaymentSubmission, order: Order) {
  const copy = new Basket({ ...basket, ignore: ['restaurant', 'quorva', 'products'] });
  copy.products = basket.products.map((line) => new BasketProduct({ ...line, ignore: ['categoryProduct'] }));
  copy.restaurant = store ?? undefined;
  return new LastSessionOrder({ basket: copy, paymentData: paymentSummary(submission), orderResponse: order });
}

/** What the confirmation page shows of the payment. The order is kept in the browser, where no card number may stay. */
function paymentSummary(submission: PaymentSubmission) {
  const summary = ({ billingmethod, cardtype, cardlastfour }: PaymentSubmission | PaymentBillingAccount) => ({
    billingmethod,
    cardtype,
    cardlastfour,
  });
  const accounts = submission.billingaccounts ?? [];
  return {
    firstname: submission.firstname,
    ...summary(submission),
    billingaccounts: accounts.map((account) => ({ ...summary(account), tipportion: account.tipportion })),
  };
}

function inBackground(work: Promise<unknown>): void {
  work.catch(ignored);
}

function ignored(): void {
  // reported where it failed; what was shown before stays
}
