/*
 * Builds the action groups that a guest needs beyond reading a menu, such as those for the bag,
 * the checkout and the account. One instance creates all of them together and hands each the same
 * facade, through which a group can reach the others.
 */
import { AccountOperations } from './guests/account-operations';
import type { AppStateActions } from './app-state-actions';
import { BagReplacement } from './basket/bag-replacement';
import { BasketHandoff } from './basket/basket-handoff';
import { BasketRenewal } from './basket/basket-renewal';
import { CheckoutOperations } from './basket/checkout-operations';
import { DiscountOperations } from './basket/discount-operations';
import { GuestOperations } from './guests/guest-operations';
import { LoyaltyOperations } from './guests/loyalty-operations';
import { SessionOperations } from './guests/session-operations';
import { SignInOperations } from './guests/sign-in-operations';

/** The groups for guests who do more than look at a menu: one file, which `AppStateActions.later` fetches. */
export class LaterGroups {
  /**
   * These initializers read `this.facade`, so the parameter property of the constructor has to be
   * assigned before they run.
   */
  readonly replacement = new BagReplacement(this.facade);
  readonly renewal = new BasketRenewal(this.facade);
  readonly handoff = new BasketHandoff(this.facade);
  readonly discounts = new DiscountOperations(this.facade);
  readonly orders = new CheckoutOperations(this.facade);
  readonly sessions = new SessionOperations(this.facade);
  readonly signIns = new SignInOperations(this.facade);
  readonly accounts = new AccountOperations(this.facade);
  readonly guests = new GuestOperations(this.facade);
  readonly loyalty = new LoyaltyOperations(this.facade);

  constructor(private readonly facade: AppStateActions) {}
}
