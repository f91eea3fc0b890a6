import type { BaseModel } from '../base-model';
import type { PunchhBalance } from '../loyalty/punchh-balance';
import type { SessionMUserProfile } from './session-m-user';

/**
 * A sign-in or loyalty provider's own record of the guest, as far as code reads it that doesn't know the provider. Each
 * provider fills its part of these fields.
 */
export interface ProviderProfile extends BaseModel {
  firstName?: string;
  lastName?: string;
  first_name?: string;
  last_name?: string;
  phone?: string;
  access_token?: string;
  refresh_token?: string;
  /** Names for the guest's id at a hosted sign-in. */
  primary_idp_id?: string;
  sub?: string;
  uuid?: string;
  balance?: PunchhBalance;
  user_profile?: SessionMUserProfile;
  /** Some answers wrap the guest's data in one of these two. */
  profile?: ProviderProfile;
  user?: ProviderProfile | null;
  /** The loyalty service's answer, where a sign-in brings it along. */
  loyalty?: ProviderProfile;
  idpProfile?: ProviderProfile | null;
  loyaltyProfile?: ProviderProfile | null;
}
