import { settingsStore } from '../../settings/settings-store';
import { AuthToken, type AuthTokenSource, wrapped } from './auth-token';
import type { Source } from '../base-model';

/** A signed-in guest serves as a source too; their profiles stay behind. */
type OAuthTokenSource = OAuthToken & AuthTokenSource & { loyaltyProfile?: unknown; idpProfile?: unknown };

/** The session's token record. Without API v5 it is a provider's OAuth record, with its own names and times in seconds. */
export class OAuthToken extends AuthToken {
  access_token?: string;
  refresh_token?: string;
  scope?: string;
  token_type?: string;
  created_at = 0;
  expires_in = 0;
  expires_at = 0;

  constructor(source?: Source<OAuthTokenSource>) {
    super();
    const copy = wrapped(source);
    if (!copy) return;
    delete copy.loyaltyProfile;
    delete copy.idpProfile;
    if (settingsStore.supportsAPIv5) {
      for (const name of [
        'access_token',
        'refresh_token',
        'scope',
        'token_type',
        'created_at',
        'expires_in',
        'expires_at',
      ] as const)
        delete copy[name];
    } else {
      copy.access_token ||= copy.token;
      copy.expires_at = expiry(copy);
    }
    this.initialize(copy);
  }
}

function expiry({ created_at, expires_in, expires_at }: Partial<OAuthToken>): number {
  if (created_at && expires_in) return Number(created_at) + Number(expires_in);
  if (!expires_at && expires_in) return Math.floor(Date.now() / 1000) + Number(expires_in);
  return expires_at ?? 0;
}
