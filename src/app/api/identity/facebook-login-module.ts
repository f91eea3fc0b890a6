import { NgModule, inject } from '@angular/core';
import { TemplateService } from '../../core/services/template-service';
import { settingsStore } from '../../core/settings/settings-store';
import { FacebookWebLogin } from './facebook-web-login';
import { type SocialAuthConfig, SocialAuthServiceConfig } from './shared-sign-in-service';

/** Names the social services that guests can sign in with on the web. */
@NgModule({
  providers: [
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
