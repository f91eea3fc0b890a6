import type { HttpRequest } from '@angular/common/http';
import type { AuthToken } from '../../core/models/guests/auth-token';

const RENEW_AHEAD_S = 60;

/** Such a request travels with the refresh token in place of the session's. */
export function renewsSession({ url }: HttpRequest<unknown>): boolean {
  return url.includes('/profiles/refresh');
}

/** Whether the session ends within a minute or has ended. A token without a readable expiry is never renewed ahead. */
export function endsSoon(token: AuthToken, now: number): boolean {
  return Math.floor(now / 1000) + RENEW_AHEAD_S >= parseFloat(String(token.expiresAt)) / 1000;
}
