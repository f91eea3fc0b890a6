/*
 * Shows a promotion in an Ionic modal and settles where its two buttons lead. Both share one path:
 * with an address, the modal closes and the router goes there; without one, the guest is sent to
 * the store link for the device, unless already in the phone app, and the modal closes.
 */
import { Component, Input, type OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { Platform } from '@ionic/angular/platform';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import { SvgIconComponent } from '../icon/svg-icon-component';

/** What the popup shows of a promotion from the managed content. */
export interface Promotion {
  title?: string | null;
  /** Stands in place of the title. */
  header?: string | null;
  body?: string | null;
  imageUrl?: string | null;
  imageAlt?: string | null;
  backgroundImageUrl?: string | null;
  /** Small print with markup. */
  footerDescription?: string | null;
  /** Addresses inside the app; a button without one invites to the phone app. */
  primaryCta?: string | null;
  primaryCtaLabel?: string | null;
  secondaryCta?: string | null;
  secondaryCtaLabel?: string | null;
}

/** A promotion over the whole screen of a phone. Open it with the class "popup-modal". */
@Component({
  selector: 'app-custom-popup-modal',
  imports: [SvgIconComponent],
  templateUrl: './custom-popup-modal-component.html',
  styleUrl: './custom-popup-modal-component.scss',
})
export class CustomPopupModalComponent implements OnInit {
  @Input() data?: Promotion;
  isMobileApp = false;

  private readonly modalController = inject(ModalController);
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);
  private readonly browserLauncherService = inject(BrowserLauncherService);

  /**
   * Only an explicit true counts as the phone app; a setting that is missing counts as the
   * browser.
   */
  ngOnInit(): void {
    this.isMobileApp = settingsStore.isMobileApp === true;
  }

  /**
   * An empty header gives way to the title too, which ?? would not do.
   */
  get displayHeader(): string {
    return (this.data?.header || this.data?.title || '').trim();
  }

  /**
   * True once one of the texts or button labels holds more than blanks; a promotion with nothing
   * but images gives false.
   */
  get hasBodyContent(): boolean {
    const { body, footerDescription, primaryCtaLabel, secondaryCtaLabel } = this.data ?? {};
    return [this.displayHeader, body, footerDescription, primaryCtaLabel, secondaryCtaLabel].some((text) =>
      text?.trim(),
    );
  }

  /**
   * JSON.stringify quotes the address and escapes quotes in it, so a bracket or a space doesn't
   * end the CSS url() early.
   */
  protected get background(): string | null {
    const address = this.data?.backgroundImageUrl;
    return address ? `url(${JSON.stringify(address)})` : null;
  }

  navigateToPrimaryCta(): Promise<void> {
    return this.follow(this.data?.primaryCta);
  }

  navigateToSecondaryCta(): Promise<void> {
    return this.follow(this.data?.secondaryCta);
  }

  /**
   * Any platform but iOS gets the Android link. The modal closes without waiting for the launch.
   */
  async continueToApp(): Promise<void> {
    const { iosAppLink, androidAppLink } = settingsStore;
    const store = this.platform.is('ios') ? iosAppLink : androidAppLink;
    if (!this.isMobileApp && store) void this.browserLauncherService.launchBrowser(store);
    await this.dismissModal();
  }

  /**
   * A failed dismissal is swallowed, so that follow still goes on to its address.
   */
  async dismissModal(value?: unknown): Promise<void> {
    await this.modalController.dismiss(value).catch(() => false);
  }

  /**
   * Closing is awaited before the router moves, so the page doesn't change beneath an open modal.
   */
  private async follow(address?: string | null): Promise<void> {
    if (!address) return this.continueToApp();
    await this.dismissModal();
    await this.router.navigateByUrl(String(address));
  }
}
