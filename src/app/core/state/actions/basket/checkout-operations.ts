import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { filter, firstValueFrom } from 'rxjs';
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
import { clockOffset } from '../../../models/stores/store-clock';
import { settingsStore } from '../../../settings/settings-store';
import { GuestError, failureKind, failureNumber, failureStatus } from '../../../util/failures';
import { inTime } from '../../../util/in-time';
import { OffsetDate } from '../../../util/time/offset-date';
import { learnServerTime } from '../../../util/time/server-time';
import { AppStateSelectors } from '../../app-state-selectors';
import { EventStateActions } from '../../event-state-actions';
import { ORDER_PLACED } from './basket-operations';
import { OperationGroup } from '../operation-group';
import { OrderInDoubt } from './order-in-doubt';
import { placedOrderOf } from './placed-order';

/** Milliseconds after which nobody waits any longer for the answer to a payment, and for the guest's orders. */
const PATIENCE = 30_000;
const LISTING_PATIENCE = 5000;
/** How often, and how many milliseconds apart, a bag is looked at until somebody can tell whether it is ordered. */
const LOOKS = 12;
const UNANSWERED_LOOKS = 5;
const BETWEEN_LOOKS = 1500;

/** An `OrderSubmission`, or a wallet's record with the same payer fields. */
export type PaymentSubmission = Partial<OrderSubmission> & Pick<DigitalWalletPayment, 'cardnumber' | 'digitalwallet'>;

/** Placing the order, and what the guest tells the store about it afterwards. */
export class CheckoutOperations extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly translateService = inject(TranslateService);
  private readonly viewed = inject(AppStateSelectors).confirmationPageViewed.pipe(filter(Boolean));

  private running: Promise<Order> | null = null;

  /** A second call while an order is being placed gives that order: nobody pays twice. */
  checkout(submission: PaymentSubmission, submit?: () => Promise<Order>, total?: number): Promise<Order> {
    this.running ??= this.placeOrder(submission, submit, total).finally(() => (this.running = null));
    return this.running;
  }

  async findOrder(basket: Basket, submission: PaymentSubmission): Promise<Order | null> {
    const last = await this.changes.asOrdered(basket, async () =>
      (await this.isOpen(basket, 1)) ? null : this.placedOrder(basket, submission),
    );
    return last && this.accept(last);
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

  private async placeOrder(
    submission: PaymentSubmission,
    submit?: () => Promise<Order>,
    total?: number,
  ): Promise<Order> {
    const user = this.state.authentication;
    // into the given record: the caller's own submit function sends it too
    if (user) Object.assign(submission, { authtoken: user.authtoken, usertype: 'user' });
    const { basket: before } = this.state;
    try {
      const last = await this.changes.order(async (basket) => {
        if (total !== undefined && basket.total !== total)
          throw new GuestError(this.translateService.instant('Error.wallet.amount_changed'));
        const pressed = Date.now();
        const sent = submit ? submit() : this.oloOrderingService.multiplePayments(basket, submission);
        const placed = sent.then((order) => OffsetDate.from(order.timeplaced, clockOffset(basket.restaurant)));
        inBackground(placed.then((time) => learnServerTime(time, pressed)));
        return this.outcomeOf(sent, basket, submission);
      });
      return this.accept(last);
    } catch (failure) {
      const isUnread = this.state.basket === before && !(failure instanceof OrderInDoubt);
      if (isUnread) await this.facade.getBasket(true);
      throw this.report(failure);
    }
  }

  /** Whatever has gone wrong with a payment, only the bag can tell what has become of it: no failure counts before a look at it. */
  private async outcomeOf(
    sent: Promise<Order>,
    basket: Basket,
    submission: PaymentSubmission,
  ): Promise<LastSessionOrder> {
    try {
      return this.recordOf(await inTime(sent, PATIENCE, this.doubt), basket, submission);
    } catch (failure) {
      if (!(await this.isOpen(basket))) return this.placedOrder(basket, submission);
      const late = await Promise.race([sent, Promise.reject(failure)]); // its own answer has come meanwhile
      return this.recordOf(late, basket, submission);
    }
  }

  /** False when the bag is ordered. Waits while a payment is being asked for; fails when nobody answers `patience` times. */
  private isOpen(basket: Basket, patience = UNANSWERED_LOOKS): Promise<boolean> {
    const look = async (unanswered = 0): Promise<boolean> => {
      for (let looks = 0; looks < LOOKS && unanswered < patience; looks++) {
        if (looks) await new Promise((resolve) => setTimeout(resolve, BETWEEN_LOOKS));
        const check = await this.stateOf(basket, this.oloOrderingService.validate(basket));
        if (check === 'open') return true;
        if (check === 'unknown') unanswered++;
        // During a payment a bag can't be checked, but read. An ordered one can't be read either.
        else if ((await this.stateOf(basket, this.oloOrderingService.getBasket(basket, true))) === 'closed')
          return false;
      }
      throw this.doubt;
    };
    return inTime(look(), LOOKS * BETWEEN_LOOKS, this.doubt);
  }

  private async stateOf(basket: Basket, request: Promise<Basket>): Promise<'open' | 'closed' | 'unknown'> {
    try {
      this.changes.show(await request, basket);
      return 'open';
    } catch (failure) {
      if (failureNumber(failure) === ORDER_PLACED) return 'closed';
      return failureKind(failure) === 'refusal' && failureStatus(failure) !== 401 ? 'open' : 'unknown';
    }
  }

  /** The order of a bag that was placed without an answer. */
  private async placedOrder(basket: Basket, submission: PaymentSubmission): Promise<LastSessionOrder> {
    const user = this.state.authentication;
    const listed = user && inTime(this.oloOrderingService.recent(user, true), LISTING_PATIENCE, this.doubt);
    const recent = (await listed?.catch(() => null)) ?? [];
    const known = this.changes.isCurrent(basket) ? this.state.basket! : basket; // after a reload, only the look knows its lines
    return this.recordOf(placedOrderOf(known, recent), known, submission);
  }

  private recordOf(order: Order, basket: Basket, submission: PaymentSubmission): LastSessionOrder {
    const { selectedLocation } = this.state;
    const store = selectedLocation?.id === basket.vendorid ? selectedLocation : basket.restaurant;
    return lastOrder(basket, store, submission, order);
  }

  /** The guest sees the order at once. What else has changed with it is read behind its confirmation, and can't fail it. */
  private accept(last: LastSessionOrder): Order {
    this.facade.dispatch('SET_LAST_SESSION_ORDER', last);
    this.facade.viewedConfirmationPage(false);
    this.eventStateActions.setRWGToken(null);
    inBackground(firstValueFrom(this.viewed).then(() => this.refreshGuest()));
    return last.orderResponse!;
  }

  private async refreshGuest(): Promise<void> {
    if (settingsStore.sessionm && this.state.authenticationOauth) inBackground(this.facade.getSessionMUser());
    await this.facade.refreshQuorvaUser().catch(async (failure: unknown) => {
      if (failureStatus(failure) === 401) await this.facade.clearAuthentication(true).catch(ignored);
    });
    if ((settingsStore.punchh || settingsStore.par) && this.state.authentication) {
      inBackground(this.facade.getWalletRewards());
      inBackground(this.facade.getPurchasableRewards());
    }
  }

  private get doubt(): OrderInDoubt {
    return new OrderInDoubt(this.translateService.instant('Error.order_in_doubt'));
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
