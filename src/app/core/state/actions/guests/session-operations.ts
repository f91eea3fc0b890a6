import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { NavigationCancel, NavigationCancellationCode, NavigationEnd, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { delay, first, firstValueFrom } from 'rxjs';
import { OloIDPService } from '../../../../api/identity/olo-idp-service';
import { ApiHelper } from '../../../../api/request/api-helper';
import { QuorvaLoyaltyProvider, QuorvaSSOProvider } from '../../../contracts/tokens';
import type { AuthToken } from '../../../models/guests/auth-token';
import { LoyaltyProviderType, SsoProviderType } from '../../../models/enumerations';
import { GenericTrackingEvent } from '../../../models/events/generic-tracking-event';
import { linesKnown } from '../../../models/basket/lines-known';
import { OAuthToken } from '../../../models/guests/oauth-token';
import { User } from '../../../models/guests/user';
import { PushTokenStorageService } from '../../../services/vendors/push-token-storage-service';
import { settingsStore } from '../../../settings/settings-store';
import { failureStatus } from '../../../util/failures';
import { EventStateActions } from '../../event-state-actions';
import { SessionIdentity } from '../../session-identity';
import type { StateAction } from '../state-action';
import { OperationGroup } from '../operation-group';

/** Milliseconds in which a press that was refused tells the guest why, if it does. */
const TIME_TO_TELL = 1000;

export class SessionOperations extends OperationGroup {
  private readonly quorvaSSOProvider = inject(QuorvaSSOProvider);
  private readonly quorvaLoyaltyProvider = inject(QuorvaLoyaltyProvider);
  private readonly oloIDPService = inject(OloIDPService);
  private readonly apiHelper = inject(ApiHelper);
  private readonly pushTokenStorageService = inject(PushTokenStorageService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly sessionIdentity = inject(SessionIdentity);
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly translateService = inject(TranslateService);

  private signOut?: { session: number; done: Promise<void> };

  async tokenSwap(tokens: unknown[] | null | undefined): Promise<boolean> {
    if (!tokens?.length) return true;
    const url = `${settingsStore.apiBaseUrl}/profiles/token-exchange`;
    try {
      const answer = await firstValueFrom(
        this.apiHelper.quorvaRequest<{ authToken?: AuthToken } | null>({ method: 'post', url, body: { tokens } }),
      );
      const guest = this.state.authentication;
      const token = new OAuthToken(answer?.authToken || answer);
      if (guest && token.token) {
        const user = new User(guest);
        user.authToken = token;
        this.facade.dispatch('AUTHENTICATE', user);
        this.facade.dispatch('AUTHENTICATE_OAUTH', token);
      }
      return true;
    } catch (failure) {
      if (failureStatus(failure) === 401) await this.facade.clearAuthentication(true);
      return false;
    }
  }

  async refreshAuthentication(): Promise<StateAction<User> | undefined> {
    const guest = this.state.authentication;
    if (!guest) return undefined;
    const { ssoProvider, loyaltyProvider, supportsAPIv5 } = settingsStore;
    const session = this.sessionIdentity.current;
    try {
      const answer = await this.quorvaSSOProvider.refreshAuthentication();
      if (this.sessionIdentity.current !== session) return undefined;
      const user = new User({ ...answer, idpProfile: guest.idpProfile, loyaltyProfile: guest.loyaltyProfile });
      this.facade.dispatch('AUTHENTICATE', user);
      const hasPoints = loyaltyProvider === LoyaltyProviderType.PUNCHH || loyaltyProvider === LoyaltyProviderType.PAR;
      const isCognito = ssoProvider === SsoProviderType.COGNITO;
      if (hasPoints && !isCognito && !supportsAPIv5) await this.quorvaLoyaltyProvider.getLoyaltyProfile(null, '0');
      const details = await this.facade.getContactDetails().catch(() => null); // a refusal has ended the session there
      return details && isCognito ? await this.facade.authSuccess(user) : undefined;
    } catch (failure) {
      this.facade.endRefusedSession(failure);
      return undefined;
    }
  }

  async refreshQuorvaUser(pointsTtl: string): Promise<void> {
    const guest = this.state.authentication;
    if (!guest) return;
    const { ssoProvider, supportsAPIv5 } = settingsStore;
    const session = this.sessionIdentity.current;
    try {
      const user = supportsAPIv5
        ? await this.quorvaSSOProvider.getUser(guest, true)
        : await this.oloIDPService.getUser(guest);
      if (ssoProvider !== SsoProviderType.OLO) {
        user.idpProfile = await this.quorvaSSOProvider.getUser(guest, !supportsAPIv5);
        user.loyaltyProfile = await this.quorvaLoyaltyProvider
          .getLoyaltyProfile(user.idpProfile, pointsTtl)
          .catch(() => guest.loyaltyProfile ?? null); // what is known of the points still holds
      }
      if (this.sessionIdentity.current !== session) return;
      // what the guest has saved meanwhile is newer
      const newer = Object.entries(this.state.authentication!).filter(
        ([name, now]) => now !== guest[name as keyof User],
      );
      this.facade.dispatch('AUTHENTICATE', Object.assign(user, Object.fromEntries(newer)));
    } catch (failure) {
      if (!supportsAPIv5) this.facade.endRefusedSession(failure);
      throw failure;
    }
  }

  /** Whoever asks while a session is being ended waits for that; without a session there is nothing to end. */
  clearAuthentication(skipProviderLogout = false): Promise<void> {
    const { authentication, authenticationOauth } = this.state;
    const session = this.sessionIdentity.current;
    const isOver = !authentication && !authenticationOauth;
    if (isOver || this.signOut?.session === session) return this.signOut?.done ?? Promise.resolve();
    const done = this.endSession(skipProviderLogout).finally(() => {
      if (this.signOut?.done === done) this.signOut = undefined;
    });
    this.signOut = { session, done };
    return done;
  }

  private async endSession(skipProviderLogout: boolean): Promise<void> {
    const guest = this.state.authentication;
    if (guest && !skipProviderLogout) {
      const provider = settingsStore.supportsAPIv5 ? this.quorvaSSOProvider : this.oloIDPService;
      provider.logout(guest).catch(() => undefined); // the session ends here, whether and whenever the server hears of it
    }
    void this.pushTokenStorageService.removeToken(); // it is found by the guest's id
    // Whose session runs out over their confirmation has paid, and isn't gone.
    const isJustPaid = !this.state.lastSessionOrder?.isLongOver();
    const keepsOrder = skipProviderLogout && isJustPaid && this.location.path() === '/order/confirmation';
    const navigation = this.router.currentNavigation();
    this.facade.dispatch('SIGN_OUT', { keepsOrder }); // in one step, so that no listener and no other tab meets half a guest
    if (skipProviderLogout && this.router.currentNavigation() !== navigation) this.tellOnNextPage();
    else if (skipProviderLogout && navigation) this.tellIfTurnedAway();
    await this.passBagOn().catch(() => undefined); // reported; the guest is signed out all the same
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event: 'logout', params: { user_id: undefined } }));
  }

  /** The page that is still opening may have a guard for members. */
  private tellIfTurnedAway(): void {
    const isOutcome = (event: unknown) => event instanceof NavigationEnd || event instanceof NavigationCancel;
    this.router.events.pipe(first(isOutcome)).subscribe((event) => {
      if ((event as NavigationCancel).code === NavigationCancellationCode.Redirect) this.tellOnNextPage();
    });
  }

  /** Pages for members lead away from themselves, and would leave the guest to wonder. */
  private tellOnNextPage(): void {
    const { alertContent: before } = this.state;
    const text = (key: string): string => this.translateService.instant(`Error.${key}`);
    const arrival = this.router.events.pipe(first((event) => event instanceof NavigationEnd));
    arrival.pipe(delay(TIME_TO_TELL)).subscribe(() => {
      const { openAlert, alertContent } = this.state;
      const tellsOfBag = alertContent?.description?.includes(text('bag_gone')); // which explains no page
      if (!tellsOfBag && (openAlert || alertContent !== before)) return; // they were told, and may have closed that already
      this.facade.openAlertModalWith(text('signed_out'), text('log_in_again'));
    });
  }

  /** The lines go on in the bag of a guest without account. Out of the server's reach they stay, and the next step copies them. */
  private async passBagOn(): Promise<void> {
    const basket = this.state.basket;
    if (!basket) return;
    const isRead = linesKnown(basket) || (await this.facade.getBasket(true));
    if (!isRead || !this.state.basket) return;
    if (this.state.basket.products.length)
      await this.changes.inTurn(async () => undefined); // the turn begins with the copy
    else this.facade.clearBasket();
  }
}
