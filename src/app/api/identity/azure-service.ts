/*
 * Builds the addresses of the hosted sign-in, sign-up and sign-out from the settings, adding
 * response type, client id and redirect address to each.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { settingsStore } from '../../core/settings/settings-store';

/** Addresses of the hosted sign-in. The settings hold whole addresses that carry a query already. */
@Injectable({ providedIn: 'root' })
export class AzureService {
  private readonly router = inject(Router);

  redirectUri(isSignUp = false): string {
    const { azureEndpoint, azureSignupEndpoint, azureRedirectUri } = settingsStore;
    return `${isSignUp ? azureSignupEndpoint : azureEndpoint}&${this.query(azureRedirectUri)}`;
  }

  logout(): string {
    return `${settingsStore.azureLogoutEndpoint}&${this.query(settingsStore.azureLogoutRedirectUri)}`;
  }

  private query(redirectUri?: string | null): string {
    const { azureResponseType, azureClientId } = settingsStore;
    const queryParams = { response_type: azureResponseType, client_id: azureClientId, redirect_uri: redirectUri };
    // The router serves as the encoder: the tree for `/` is written as `/?response_type=...`, and
    // cutting `/?` leaves bare pairs that can follow the `&`.
    return this.router.serializeUrl(this.router.createUrlTree(['/'], { queryParams })).replace('/?', '');
  }
}
