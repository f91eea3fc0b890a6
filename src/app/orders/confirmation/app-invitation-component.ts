/*
 * Shows at most one linked picture. A wide window comes first, then a browser, then a signed-out
 * guest of the app; a signed-in guest of the app in a narrow window sees nothing. The store links
 * don't navigate by themselves: `open` cancels the click and hands the address to `launch`, so the
 * parent has to open it. The sign-up link is a plain router link and emits nothing.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { settingsStore } from '../../core/settings/settings-store';

/** Invites guests of the web site into the phone app, and guests of the app to an account. */
@Component({
  selector: 'app-invitation',
  imports: [RouterLink],
  template: `
    @if (isWide) {
      <a target="_blank" [href]="iosAppLink" [attr.aria-label]="appStore" (click)="open($event, iosAppLink)">
        <img
          src="/assets/images/desktop-marketing-block-{{ guest }}.png"
          alt="Desktop Marketing Block for {{ guests }} To Install Tarvos App"
          width="1198"
          height="336"
          loading="lazy"
        />
      </a>
    } @else if (!isMobileApp) {
      @let link = isIOS ? iosAppLink : androidAppLink;
      <a target="_blank" [href]="link" [attr.aria-label]="isIOS ? appStore : googlePlay" (click)="open($event, link)">
        <img
          src="/assets/images/mobile-web-marketing-block-{{ guest }}.png"
          alt="Mobile Marketing Block For {{ guests }} To Install Tarvos App"
          width="716"
          height="380"
          loading="lazy"
        />
      </a>
    } @else if (!isSignedIn) {
      <a routerLink="/account/signup">
        <img
          src="/assets/images/mobile-app-marketing-block-guest.png"
          alt="Mobile Marketing Block For Guest Users To Sign Up"
          width="716"
          height="380"
          loading="lazy"
        />
      </a>
    }
  `,
  styles: `
    a {
      display: block;
      border-radius: var(--radius-xl);
    }

    img {
      width: 100%;
      height: auto;
    }
  `,
})
export class AppInvitationComponent {
  /** The picture for wide windows. */
  @Input() isWide = false;
  @Input() isSignedIn = false;
  /** A phone's browser that isn't Android's. */
  @Input() isIOS = false;
  /** The address of the app in its store. */
  @Output() readonly launch = new EventEmitter<string>();

  protected readonly isMobileApp = settingsStore.isMobileApp;
  protected readonly iosAppLink = settingsStore.iosAppLink;
  protected readonly androidAppLink = settingsStore.androidAppLink;
  protected readonly appStore = "Tarvo's on the App Store, opens in new tab";
  protected readonly googlePlay = "Tarvo's on Google Play, opens in new tab";

  /**
   * Becomes part of a picture's file name: a signed-in guest in a wide window gets
   * `desktop-marketing-block-auth.png`. A new value here needs pictures of that name among the
   * assets.
   */
  protected get guest(): string {
    return this.isSignedIn ? 'auth' : 'guest';
  }

  protected get guests(): string {
    return this.isSignedIn ? 'Authenticated Users' : 'Guest Users';
  }

  /**
   * Without an address in the settings, `link` is undefined. The click is still canceled and
   * `launch` emits undefined, so a listener must be ready for that.
   */
  protected open(event: Event, link: string | undefined): void {
    event.preventDefault(); // the phone app opens pages in its own way
    this.launch.emit(link);
  }
}
