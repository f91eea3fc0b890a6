/*
 * Gathers what the reward and sign-in pages need from the loyalty service: the sign-in address,
 * the reward dialog, a refresh of the guest's data, and the forms and records sent along. It keeps
 * no state of its own: settings come from `settingsStore`, reads go through the state actions, and
 * several methods just pass on to the API or loyalty service. Both ways of showing a reward run
 * through `openReward`, which turns the dialog's answer into a yes or no.
 */
import { Injectable, type Type, inject } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Router } from '@angular/router';
import type { NativeAppleAnswer, WebAppleAnswer } from '../../api/identity/siwa-service';
import { PunchhApiService } from '../../api/loyalty/punchh-api-service';
import { PunchhLoyaltyService } from '../../api/loyalty/punchh-loyalty-service';
import { OrderService } from '../../core/flows/orders/order-service';
import { AppleSignIn } from '../../core/models/providers/apple-sign-in';
import type { ContactOptions } from '../../core/models/guests/contact-options';
import type { LoyaltyChallenge } from '../../core/models/loyalty/loyalty-challenge';
import type { PunchhRedemption } from '../../core/models/loyalty/punchh-redemption';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import type { PurchasableReward } from '../../core/models/loyalty/purchasable-reward';
import type { User } from '../../core/models/guests/user';
import { UserProfile } from '../../core/models/guests/user-profile';
import type { WalletReward } from '../../core/models/loyalty/wallet-reward';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { LoggerService } from '../../core/util/logger-service';
import { UtilService } from '../../core/util/util-service';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { PunchhRewardDetailsComponent } from './punchh-reward-details-component';

type Reward = WalletReward | PurchasableReward;

/** What the reward pages and the sign-in pages share about the loyalty service. */
@Injectable({ providedIn: 'root' })
export class PunchhService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly dialogOpener = inject(DialogOpener);
  private readonly orderService = inject(OrderService);
  private readonly punchhApiService = inject(PunchhApiService);
  private readonly punchhLoyaltyService = inject(PunchhLoyaltyService);
  private readonly router = inject(Router);
  private readonly utilService = inject(UtilService);
  private readonly loggerService = inject(LoggerService).for('PunchhService');

  /** The loyalty service's own sign-in page, which leads back to `punchhRedirectUri`. */
  redirectUri(): string {
    // Throws when the endpoint is unset, so callers must have it configured first.
    const address = new URL(settingsStore.punchhEndpoint!);
    // Replaces any query the endpoint came with, and encodes the values: the `://` of the redirect
    // address becomes `%3A%2F%2F`.
    address.search = new URLSearchParams({
      response_type: settingsStore.punchhResponseType ?? '',
      client_id: settingsStore.punchhClientId ?? '',
      redirect_uri: settingsStore.punchhRedirectUri ?? '',
      sso: 'true',
      force_logout: 'true',
      ...(location.hostname ? { state: location.hostname } : {}),
    }).toString();
    return address.href;
  }

  /** Shows a reward to be scanned in the restaurant; a guest who would rather order goes on to the menu. */
  async openScanReward(reward: Reward, points: number, component?: Type<unknown>): Promise<void> {
    // Waits until the dialog is closed; closing it without a result leaves the guest on the page.
    if (await this.openReward(reward, points, component, true)) await this.router.navigateByUrl('/menu');
  }

  /** Whether the guest chose to redeem the reward. */
  openRewardDetails(reward: Reward, points: number, component?: Type<unknown>): Promise<boolean> {
    return this.openReward(reward, points, component, false);
  }

  isPurchasableReward(reward: Reward): reward is PurchasableReward {
    // Goes by the method and not by a class, so any reward that has `getPrice`, even an inherited
    // one, counts as purchasable.
    return 'getPrice' in reward;
  }

  /** Starts reading everything that the loyalty pages show, and doesn't wait for it. */
  doRefresh(): void {
    const reads = [
      this.appStateActions.getPunchhUser(),
      this.appStateActions.getWalletRewards(),
      this.appStateActions.getLoyaltyHistory(),
    ];
    // The reads are under way before this loop begins. Each gets its own handler, so one failure
    // is logged and neither stops the others nor goes unhandled.
    for (const read of [...reads, this.orderService.doRefresh()]) {
      (read as Promise<unknown>).catch((failure: unknown) => this.loggerService.error('err: ', failure));
    }
  }

  /**
   * Only builds the record; nothing is sent or stored here. Four of the parameters are strings and
   * two are booleans side by side, so mind their order.
   */
  updateUser(
    first_name: string,
    last_name: string,
    email: string,
    marketing_email_subscription: boolean,
    marketing_pn_subscription: boolean,
    phone: string,
  ): UserProfile {
    const changes = { first_name, last_name, email, marketing_email_subscription, marketing_pn_subscription, phone };
    return new UserProfile(new PunchhUser(changes));
  }

  async createContactOptionsForm(user: User | null, options?: ContactOptions | null): Promise<FormGroup> {
    // With this setting the form has `optin` alone, taken from the user, and `options` is ignored.
    // Code that reads the other controls must expect them to be missing.
    if (settingsStore.salesForceProfile) return new FormGroup({ optin: new FormControl(user?.quorva?.smsOptIn) });
    // The `??` keeps a stored false: `emailreceipts` is true only when nothing is stored, and
    // stays false for a guest who declined. The last three controls start at null whatever
    // `options` holds.
    return new FormGroup({
      optin: new FormControl(options?.optin ?? false),
      emailreceipts: new FormControl(options?.emailreceipts ?? true),
      sms_opt_in: new FormControl(options?.sms_opt_in ?? false),
      marketing_email_subscription: new FormControl(null),
      marketing_pn_subscription: new FormControl(null),
      sms_subscription: new FormControl(null),
    });
  }

  /** Apple answers in one form on the web and in another on its phones. */
  getPunchhAppleConnect(answer: WebAppleAnswer | NativeAppleAnswer): AppleSignIn {
    // Only the web form has `authorization`, so its presence tells the two apart. The name may be
    // missing in either form, hence the optional steps.
    if ('authorization' in answer) {
      const { authorization, user } = answer;
      return appleSignIn(
        user?.name?.firstName,
        user?.name?.lastName,
        authorization.id_token,
        authorization.code,
        authorization.state,
      );
    }
    const { fullName, identityToken, authorizationCode } = answer;
    // The native answer is not read for a state, so it comes from the app's own helper, while the
    // web answer brings its own.
    const state = this.utilService.quorvaAppleState();
    return appleSignIn(fullName?.givenName, fullName?.familyName, identityToken, authorizationCode, state);
  }

  getRewardImage(reward: Reward): string {
    // An empty image address also falls back to the placeholder, which `??` would not do; without
    // a placeholder the result is an empty string.
    return reward.getImageUri() || (settingsStore.emptyRewardImage ?? '');
  }

  /**
   * Asks the API service directly and gives the redemption;
   * `createPunchhRedemptionFromBankedCurrency` takes the same amount through the loyalty service
   * and gives a wallet reward.
   */
  getBankedRewards(amount: number): Promise<PunchhRedemption> {
    return this.punchhApiService.createRedemptionFromBankedCurrencyPunchh(amount);
  }

  getProfileFieldQuestions(): Promise<unknown[]> {
    return this.punchhApiService.getUserProfileFieldQuestions();
  }

  createPunchhRedemptionFromBankedCurrency(amount: number): Promise<WalletReward> {
    return this.punchhLoyaltyService.createPunchhRedemptionFromBankedCurrency(amount);
  }

  fetchPunchhChallenges(): Promise<LoyaltyChallenge[]> {
    return this.punchhLoyaltyService.fetchPunchhChallenges();
  }

  private async openReward(
    reward: Reward,
    points: number,
    component: Type<unknown> | undefined,
    scanReward: boolean,
  ): Promise<boolean> {
    // A wallet reward has no price to compare, so it counts as 0 here.
    const price = this.isPurchasableReward(reward) ? reward.getPrice() : 0;
    const { data } = await this.dialogOpener.open({
      component: component ?? PunchhRewardDetailsComponent,
      cssClass: scanReward ? 'scan-reward-detail' : 'redeem-reward',
      canDismiss: true,
      componentProps: { data: { reward, isUnblocked: Boolean(price && points >= price), scanReward } },
    });
    // A dialog that is closed without data counts as a no. A brand's own component must therefore
    // close with something truthy to mean yes.
    return Boolean(data);
  }
}

function appleSignIn(firstName: unknown, lastName: unknown, id: unknown, code: unknown, state: unknown): AppleSignIn {
  // Missing names become null, because JSON would drop an undefined field altogether.
  const user = {
    first_name: firstName ?? null,
    last_name: lastName ?? null,
    external_source_id: id,
    authorization_code: code,
  };
  return new AppleSignIn({ user, state });
}
