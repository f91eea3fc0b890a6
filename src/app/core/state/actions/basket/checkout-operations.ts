import { inject } from '@angular/core';
import { Router } from '@angular/router';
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
import type { User } from '../../../models/guests/user';
import { clockOffset } from '../../../models/stores/store-clock';
import { settingsStore } from '../../../settings/settings-store';
import { GuestError, failureKind, failureMessage, failureNumber, failureStatus } from '../../../util/failures';
import { PATIENCE, inTime } from '../../../util/in-time';
import { textAt } from '../../../util/outside-data';
import { OffsetDate } from '../../../util/time/offset-date';
import { learnServerTime } from '../../../util/time/server-time';
import { AppStateSelectors } from '../../app-state-selectors';
import { EventStateActions } from '../../event-state-actions';
import { type BagState, ORDER_PLACED, bagStateOf } from './basket-operations';
import { OperationGroup } from '../operation-group';
import { OrderInDoubt } from './order-in-doubt';
import { listedOrderOf, orderToldBy } from './placed-order';
import {
  forgetSentPayment,
  noteLeftOpen,
  noteOrdersBefore,
  noteSentPayment,
  ordersBefore,
  otherLeftOpen,
  sentPayment,
} from './sent-payment';

/** Milliseconds after which nobody waits any longer for the guest's orders. */
const LISTING_PATIENCE = 5000;
/** Milliseconds for which, and apart at which, a bag is looked at until somebody can tell whether it is ordered. */
const LOOKING = 18_000;
const BETWEEN_LOOKS = 1500;
const UNANSWERED_LOOKS = 5;
/** Milliseconds for an answer that is overdue, once its order is known to be placed; and for the list before a payment. */
const A_MOMENT = 1000;
/** Milliseconds after which what the bag says of its time is over. */
const LATE = 60_000;

/** An `OrderSubmission`, or a wallet's record with the same payer fields. */
export type PaymentSubmission = Partial<OrderSubmission> & Pick<DigitalWalletPayment, 'cardnumber' | 'digitalwallet'>;

/** Placing the order, and what the guest tells the store about it afterwards. */
export class CheckoutOperations extends OperationGroup {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly translateService = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly viewed = inject(AppStateSelectors).confirmationPageViewed.pipe(filter(Boolean));

  private running: Promise<Order> | null = null;
  /** The last payment of this page. Its answer counts however late it comes. */
  private sent?: { basket?: string; answer: Promise<Order>; follows: boolean };

  /** A second call while an order is being placed gives that order: nobody pays twice. */
  checkout(submission: PaymentSubmission, submit?: () => Promise<Order>, total?: number): Promise<Order> {
    this.running ??= this.placeOrder(submission, submit, total).finally(() => (this.running = null));
    return this.running;
  }

  async findOrder(basket: Basket, submission: PaymentSubmission): Promise<Order | null> {
    const look = this.changes.asOrdered(basket, () => this.orderOf(basket, submission, 1));
    this.changes.looks = Promise.allSettled([this.changes.looks, look]);
    const last = await look;
    return last && this.accept(last);
  }

  async isUnpaid(basket: Basket): Promise<boolean> {
    const state = await this.look(basket, 2); // one lost answer costs nobody their bag
    // During a payment the bag can be read, so that no read stands in for this answer.
    if (state === 'unheard')
      throw sentPayment(basket)?.hasLeftOpen ? new Error('The basket could not be read') : this.doubt();
    if (state === 'open') noteLeftOpen(basket); // whoever pays for its copy is told when this payment has arrived after all
    return state === 'open';
  }

  async tellPlaced(basket: Basket, refusal: unknown): Promise<void> {
    const text = (key: string): string => this.translateService.instant(key);
    const order = await this.findOrder(basket, {}).catch((doubt: unknown) => doubt);
    if (!order) return; // it is open after all
    this.facade.handleActionError(refusal);
    if (this.changes.isCurrent(basket)) this.facade.clearBasket();
    if (order instanceof OrderInDoubt)
      return this.facade.openAlertModalWith(text('Error.order_not_confirmed'), text('Error.order_unheard'));
    const isSaid = failureNumber(refusal) === ORDER_PLACED;
    const description = isSaid ? failureMessage(refusal) : text('Order.is_placed');
    const answer = this.facade.ask({ title: 'Alert', description, button: 'Continue' });
    void answer.then((agreed) => agreed && this.router.navigateByUrl('/order/confirmation'));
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
    if (user) Object.assign(submission, { authtoken: user.authtoken ?? null, usertype: 'user' });
    if (user) await this.noteOrdersBefore(user);
    const { basket: before } = this.state;
    try {
      const last = await this.changes.order(async (basket) => {
        if (total !== undefined && basket.total !== total)
          throw new GuestError(this.translateService.instant('Error.wallet.amount_changed'));
        // A change that was under way at the press may have ended without an answer.
        if (this.changes.isInDoubt(basket))
          throw new GuestError(this.translateService.instant('Error.wallet.amount_unknown'));
        await this.refuseSecond(basket);
        const follows = !!sentPayment(basket); // one for the same bag, which may still arrive
        noteSentPayment(basket);
        const pressed = Date.now();
        const answer = submit ? submit() : this.oloOrderingService.multiplePayments(basket, submission);
        this.sent = { basket: basket.id, answer, follows };
        const placed = answer.then((order) => OffsetDate.from(order.timeplaced, clockOffset(basket.restaurant)));
        inBackground(placed.then((time) => learnServerTime(time, pressed)));
        const outcome = this.outcomeOf(answer, basket, submission);
        const { payingIds } = this.changes;
        payingIds.push(basket.id);
        void Promise.allSettled([answer, outcome]).then(() => payingIds.splice(payingIds.indexOf(basket.id), 1));
        return outcome;
      });
      return this.accept(last);
    } catch (failure) {
      const isUnread = this.state.basket === before && !(failure instanceof OrderInDoubt);
      if (isUnread) await inTime(this.facade.getBasket(true), PATIENCE, null).catch(ignored);
      throw this.report(failure);
    }
  }

  /** The bag may be a copy of one whose payment has arrived only since: the guest hears of that before they pay again. */
  private async refuseSecond(basket: Basket): Promise<void> {
    const other = otherLeftOpen(basket);
    const state = other ? await this.look(other, 1) : 'open';
    if (state === 'open' || (state === 'unheard' && otherLeftOpen(basket))) return;
    forgetSentPayment(); // told once, they may want both
    throw this.doubt('order_unheard');
  }

  /** So that none of them is taken for the new one, should its answer be lost. Read once for a bag whose payment is in doubt. */
  private async noteOrdersBefore(user: User): Promise<void> {
    const { basket } = this.state;
    if (!basket || ordersBefore(basket)) return;
    const orders = await inTime(this.oloOrderingService.recentIds(user), A_MOMENT, null).catch(() => null);
    if (orders) noteOrdersBefore(basket, orders);
  }

  private async outcomeOf(
    answer: Promise<Order>,
    basket: Basket,
    submission: PaymentSubmission,
  ): Promise<LastSessionOrder> {
    try {
      return this.recordOf(await inTime(answer, PATIENCE, this.doubt()), basket, submission);
    } catch (failure) {
      const last = await this.orderOf(basket, submission, UNANSWERED_LOOKS, failure);
      if (last) return last;
      const status = failureStatus(failure);
      if (status === null || (status > 0 && status < 500)) throw failure;
      // The payment may still arrive. The checkout script's own words stand first: they could be about the card, after all.
      const words = [textAt(failure, 'validationMessage'), this.translateService.instant('Error.order_in_doubt')];
      throw new GuestError(words.filter(Boolean).join(' '));
    }
  }

  /**
   * What has become of a payment: the order of its bag, or null when the bag is open. No failure of the payment tells, so the
   * bag is asked. It is open only when it was read as open; ordered only with evidence, which is the payment's own answer, an
   * order that the guest didn't have before, or a payment of this device for a bag "already placed"; and all else is a doubt.
   */
  private async orderOf(
    basket: Basket,
    submission: PaymentSubmission,
    patience: number,
    failure?: unknown,
  ): Promise<LastSessionOrder | null> {
    const { lastSessionOrder: known } = this.state;
    if (known && known.basket?.id === basket.id) return known;
    const state = await this.look(basket, patience, failure);
    const bag = this.changes.isCurrent(basket) ? this.state.basket! : basket; // after a reload, only the look knows its lines
    const answer = this.sent?.basket === basket.id ? this.sent!.answer : Promise.reject(failure);
    const own = await inTime(answer, state === 'open' ? 0 : A_MOMENT, null).catch(() => null);
    if (own) return this.recordOf(own, bag, submission);
    if (state === 'open') {
      if (this.isOver(failure)) forgetSentPayment();
      else noteLeftOpen(basket);
      return null;
    }
    if (state === 'unheard') {
      if (sentPayment(basket)?.hasLeftOpen) return null; // it was open when it was last heard of
      throw this.doubt();
    }
    noteLeftOpen(basket, false); // who hears of it now needn't hear of it again at their next bag
    return this.evidence(bag, submission, state === 'placed');
  }

  /** The order of a bag that is no longer open, from the guest's list or from the bag itself. */
  private async evidence(bag: Basket, submission: PaymentSubmission, isPlaced: boolean): Promise<LastSessionOrder> {
    const { lastSessionOrder: known, authentication: user } = this.state;
    const sent = sentPayment(bag, true);
    const paidAt = sent?.at ?? Date.now();
    const listed = user && inTime(this.oloOrderingService.recent(user, true), LISTING_PATIENCE, null);
    const recent = (await listed?.catch(() => null)) ?? [];
    const before = ordersBefore(bag) ?? (isPlaced ? [known?.orderResponse?.id] : null);
    const others = recent.filter(({ id }) => before && !before.includes(id));
    const isLate = this.sent?.basket !== bag.id || Date.now() - paidAt > LATE;
    const order = listedOrderOf(bag, others, paidAt) ?? (isPlaced && sent && orderToldBy(bag, paidAt, isLate));
    if (!order) throw this.doubt('order_unheard');
    const last = this.recordOf(order, bag, submission);
    if (isLate) last.basket!.leadtimeestimateminutes = 0;
    return last;
  }

  /** Asks for a bag until the server can tell, or has left `patience` questions unanswered. */
  private async look(basket: Basket, patience: number, failure?: unknown): Promise<BagState> {
    const end = performance.now() + LOOKING; // a clock that is set meanwhile, or a device that sleeps, changes nothing
    let seen = 'unheard' as BagState | 'paying' | 'refused';
    for (let unheard = 0; performance.now() < end; await new Promise((resolve) => setTimeout(resolve, BETWEEN_LOOKS))) {
      seen = (await inTime(this.glance(basket, failure), end - performance.now(), null).catch(() => null)) ?? seen;
      if (seen === 'paying') noteLeftOpen(basket, false); // the payment may have arrived after all
      if (seen === 'unheard' && ++unheard < patience) continue;
      if (seen !== 'paying' && seen !== 'refused') return seen;
    }
    return seen === 'refused' ? 'open' : 'unheard';
  }

  /** During a payment a bag can't be checked, but read. So can one that the store refuses for another reason: only time tells. */
  private async glance(basket: Basket, failure: unknown): Promise<BagState | 'paying' | 'refused'> {
    const refusal = await this.refusalOf(basket, this.oloOrderingService.validate(basket));
    const checked = bagStateOf(refusal);
    if (checked === 'open' || checked === 'unheard') return checked;
    const read = bagStateOf(await this.refusalOf(basket, this.oloOrderingService.getBasket(basket, true)));
    if (read === 'placed' || read === 'gone') return read;
    if (read === 'unheard' || checked === 'placed') return 'paying';
    const reason = failureMessage(refusal, '');
    const isKnown = this.isOver(failure) || (reason !== '' && reason === failureMessage(failure, ''));
    const sent = sentPayment(basket);
    return isKnown || !sent || sent.hasLeftOpen ? 'open' : 'refused';
  }

  /** The payment was refused, and none without an answer went before it. A `GuestError` is the app's own, after a long wait. */
  private isOver(failure: unknown): boolean {
    return failureKind(failure) === 'refusal' && !(failure instanceof GuestError) && !this.sent?.follows;
  }

  private async refusalOf(basket: Basket, request: Promise<Basket>): Promise<unknown> {
    try {
      this.changes.show(await request, basket);
      return null;
    } catch (failure) {
      return failure;
    }
  }

  private recordOf(order: Order, basket: Basket, submission: PaymentSubmission): LastSessionOrder {
    const { selectedLocation } = this.state;
    const store = selectedLocation?.id === basket.vendorid ? selectedLocation : basket.restaurant;
    return lastOrder(basket, store, submission, order);
  }

  /** The guest sees the order at once. What else has changed with it is read behind its confirmation, and can't fail it. */
  private accept(last: LastSessionOrder): Order {
    noteSentPayment(last.basket!, true);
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

  private doubt(text = 'order_in_doubt'): OrderInDoubt {
    return new OrderInDoubt(this.translateService.instant(`Error.${text}`));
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
