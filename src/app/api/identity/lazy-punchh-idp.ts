import { Injectable, Injector, inject } from '@angular/core';
import type { SsoProvider } from '../../core/contracts/sso-provider';
import { SsoProviderType } from '../../core/models/enumerations';
import { PunchhUser } from '../../core/models/providers/punchh-user';
import { fetched } from '../../core/util/fetched';

type Request = Exclude<keyof SsoProvider, 'getProvider' | 'checkProfileInstance'>;

/** Loads `PunchhIDPService` with its first request: a deployment that signs guests in elsewhere never fetches it. */
@Injectable({ providedIn: 'root' })
export class LazyPunchhIDP implements SsoProvider {
  private readonly injector = inject(Injector);

  readonly verifyUser = this.later('verifyUser');
  readonly login = this.later('login');
  readonly createUser = this.later('createUser');
  readonly updateUser = this.later('updateUser');
  readonly refreshAuthentication = this.later('refreshAuthentication');
  readonly getUser = this.later('getUser');
  readonly updatePassword = this.later('updatePassword');
  readonly forgotPassword = this.later('forgotPassword');
  readonly getOrCreateFromSocial = this.later('getOrCreateFromSocial');
  readonly connectWithFacebook = this.later('connectWithFacebook');
  readonly connectWithApple = this.later('connectWithApple');
  readonly connectWithGoogle = this.later('connectWithGoogle');
  readonly authWithAccessCode = this.later('authWithAccessCode');
  readonly logout = this.later('logout');
  readonly syncProfileToOlo = this.later('syncProfileToOlo');
  readonly deleteUser = this.later('deleteUser');
  readonly confirmForgotPassword = this.later('confirmForgotPassword');
  readonly resendConfirmationCode = this.later('resendConfirmationCode');

  getProvider(): string {
    return SsoProviderType.PUNCHH;
  }

  checkProfileInstance(profile: unknown): boolean {
    return profile instanceof PunchhUser;
  }

  private later<Name extends Request>(name: Name): SsoProvider[Name] {
    const request = async (...values: unknown[]) => {
      const { PunchhIDPService } = await fetched(() => import('./punchh-idp-service'));
      const service = this.injector.get(PunchhIDPService);
      return Reflect.apply(service[name], service, values);
    };
    return request as SsoProvider[Name];
  }
}
