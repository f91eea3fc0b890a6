import { NgModule, inject } from '@angular/core';
import { TemplateService } from '../../core/services/page/template-service';
import { settingsStore } from '../../core/settings/settings-store';
import { FacebookService } from './facebook-service';
import { FacebookWebLogin } from './facebook-web-login';
import { SharedSignInService, type SocialAuthConfig, SocialAuthServiceConfig } from './shared-sign-in-service';

/** Sign-in with Facebook. The account's routes provide it, but no page of this brand has a button for it. */
@NgModule({
  providers: [
    FacebookService,
    SharedSignInService,
    {
      provide: SocialAuthServiceConfig,
      useFactory: (): SocialAuthConfig => ({
        autoLogin: false,
        providers: [
          {
            id: 'FACEBOOK',
            provider: new FacebookWebLogin(settingsStore.facebookAppId ?? '', inject(TemplateService)),
          },
        ],
      }),
    },
  ],
})
export class FacebookLoginModule {}
