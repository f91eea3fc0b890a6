/*
 * Signs a guest in with Facebook through Capacitor's plugin, the older plugin on `window` or the
 * shared web sign-in, chosen by `isMobileApp` and then by Capacitor's platform check. Capacitor's
 * answer is reshaped into a `SocialUser`, while the older plugin's is passed on as received, so
 * the result of `handleLogin` has no fixed type.
 */
import { Injectable, inject } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { settingsStore } from '../../core/settings/settings-store';
import { SharedSignInService, type SocialUser } from './shared-sign-in-service';

const PERMISSIONS = ['public_profile', 'email'];

interface FacebookLoginPlugin {
  login(options: {
    permissions: string[];
  }): Promise<{ accessToken: { userId: string; token: string; email?: string; name?: string } }>;
}

/** The plugin of phone apps that still run on the older bridge. */
interface OlderFacebookPlugin {
  login(permissions: string[], done: (answer: unknown) => void, failed: (failure: unknown) => void): void;
}

const facebookLogin = registerPlugin<FacebookLoginPlugin>('FacebookLogin');

/** Sign-in with Facebook: in the phone's own Facebook app or, on the web, in Facebook's window. */
@Injectable()
export class FacebookService {
  private readonly sharedSignInService = inject(SharedSignInService);

  handleLogin(permissions?: string[]): Promise<unknown> {
    return settingsStore.isMobileApp ? this.nativeLogin(permissions) : this.webSignIn();
  }

  async nativeLogin(permissions = PERMISSIONS): Promise<unknown> {
    if (Capacitor.isNativePlatform()) {
      const { accessToken } = await facebookLogin.login({ permissions });
      return socialUser(accessToken);
    }
    const plugin = (window as { facebookConnectPlugin?: OlderFacebookPlugin }).facebookConnectPlugin;
    // The setting can say phone app while neither bridge is present; the promise then rejects.
    if (!plugin) throw new Error('Facebook is not available');
    // Turns the plugin's pair of callbacks into a promise, so both bridges can be awaited alike.
    return new Promise((resolve, reject) => plugin.login(PERMISSIONS, resolve, reject));
  }

  webSignIn(): Promise<SocialUser> {
    return this.sharedSignInService.signIn('FACEBOOK');
  }
}

function socialUser({
  userId,
  token,
  email,
  name,
}: {
  userId: string;
  token: string;
  email?: string;
  name?: string;
}): SocialUser {
  // `Ida May Berg` gives first name `Ida` and last name `Berg`. A single word fills both, and a
  // missing name leaves both null.
  const words = name?.trim().split(/\s+/) ?? [];
  return {
    provider: 'FACEBOOK',
    id: userId,
    idToken: userId,
    authToken: token,
    email: email ?? null,
    name: name ?? null,
    photoUrl: null,
    firstName: words[0] ?? null,
    lastName: words.at(-1) ?? null,
    authorizationCode: '',
    response: null,
  };
}
