import type { TemplateService } from '../../core/services/page/template-service';
import type { SocialLoginProvider, SocialUser } from './shared-sign-in-service';

const LIBRARY = 'https://connect.facebook.net/en_US/sdk.js';

interface FacebookProfile {
  name?: string;
  email?: string;
  picture?: { data?: { url?: string } };
  first_name?: string;
  last_name?: string;
}

interface FacebookLibrary {
  init(options: { appId: string; version: string }): void;
  login(
    done: (answer: { authResponse?: { accessToken: string; userID: string } | null }) => void,
    options: { scope: string },
  ): void;
  api(path: string, query: { fields: string }, done: (profile: FacebookProfile) => void): void;
}

/** Facebook's sign-in window in a browser. */
export class FacebookWebLogin implements SocialLoginProvider {
  private library?: FacebookLibrary;

  constructor(
    private readonly appId: string,
    private readonly templateService: TemplateService,
  ) {}

  async signIn(): Promise<SocialUser> {
    const library = (this.library ??= await this.load());
    const session = await new Promise<{ accessToken: string; userID: string }>((resolve, reject) => {
      const done = (answer: { authResponse?: { accessToken: string; userID: string } | null }) =>
        answer.authResponse
          ? resolve(answer.authResponse)
          : reject(new Error('The sign-in with Facebook was not completed.'));
      library.login(done, { scope: 'email,public_profile' });
    });
    const profile = await new Promise<FacebookProfile>((resolve) => {
      library.api('/me', { fields: 'name,email,picture,first_name,last_name' }, resolve);
    });
    return {
      provider: 'FACEBOOK',
      id: session.userID,
      authToken: session.accessToken,
      idToken: null,
      email: profile.email ?? null,
      name: profile.name ?? null,
      photoUrl: profile.picture?.data?.url ?? null,
      firstName: profile.first_name ?? null,
      lastName: profile.last_name ?? null,
      authorizationCode: '',
      response: profile,
    };
  }

  private async load(): Promise<FacebookLibrary> {
    await this.templateService.loadScript(LIBRARY);
    const library = (window as { FB?: FacebookLibrary }).FB;
    if (!library) throw new Error('Facebook can not be reached.');
    library.init({ appId: this.appId, version: 'v19.0' });
    return library;
  }
}
