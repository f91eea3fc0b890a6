import { inject } from '@angular/core';
import { OloOrderingService } from '../../../api/clients/olo-ordering-service';
import { Basket } from '../../models/basket';
import { BasketProduct } from '../../models/basket-product';
import type { CustomFieldValue } from '../../models/custom-field-value';
import { LastSessionOrder } from '../../models/last-session-order';
import type { Order } from '../../models/order';
import type { OrderSubmission } from '../../models/order-submission';
import { settingsStore } from '../../settings/settings-store';
import { EventStateActions } from '../event-state-actions';
import { OperationGroup } from './operation-group';

/** An `OrderSubmission`, or a wallet's record with the same payer fields. */
export type PaymentSubmission = Partial<OrderSubmission> & Record<string, any>;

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
    let order: Order;
    try {
      order = await (submit ? submit() : this.oloOrderingService.multiplePayments(this.basket, submission));
    } catch (failure) {
      await this.facade.validateBasket().catch(() => {
        // the basket was read anew; why the order was refused matters more
      });
      throw this.report(failure);
    }
    this.keepLastOrder(submission, order);
    await this.afterOrder();
    return order;
  }

  private keepLastOrder(submission: PaymentSubmission, order: Order): void {
    const { basket, selectedLocation } = this.state;
    const store = selectedLocation?.id === basket?.vendorid ? selectedLocation : basket?.restaurant;
    const copy = new Basket({ ...basket, ignore: ['restaurant', 'quorva', 'products'] });
    copy.products = (basket?.products ?? []).map((line) => new BasketProduct({ ...line, ignore: ['categoryProduct'] }));
    copy.restaurant = store ?? undefined;
    const paymentData = paymentSummary(submission);
    this.facade.dispatch(
      'SET_LAST_SESSION_ORDER',
      new LastSessionOrder({ basket: copy, paymentData, orderResponse: order }),
    );
  }

  /** The order is placed: nothing that fails from here on may look like a failed order. */
  private async afterOrder(): Promise<void> {
    if (settingsStore.sessionm && this.state.authenticationOauth) inBackground(this.facade.getSessionMUser());
    await this.facade.refreshQuorvaUser().catch(ignored);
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

/** What the confirmation page shows of the payment. The order is kept in the browser, where no card number may stay. */
function paymentSummary(submission: PaymentSubmission) {
  const summary = ({ billingmethod, cardtype, cardlastfour }: Record<string, any>) => ({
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
