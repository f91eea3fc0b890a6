/*
 * Gives the drawer's template the header it belongs to, the settings and two actions, sign-out and
 * opening an address. CustomNavbarComponent fetches this code with a dynamic import, ahead of time
 * or when the drawer first opens. The header is imported here as a type alone, so the two files
 * don't load each other in a circle.
 */
import { Component, Input, inject } from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { RouterLink } from '@angular/router';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { BrowserLauncherService } from '../../../core/services/page/browser-launcher-service';
import { environment } from '../../../core/settings/environment';
import { onCateringSite } from '../../../core/util/addresses/catering-site';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { SiteLinkDirective } from '../../../ui/site-links/site-link-directive';
import type { CustomNavbarComponent } from './custom-navbar-component';
import { NavbarLinksComponent } from './navbar-links-component';

/** What the header's drawer holds: the site's links on narrow screens, those of the guest's account on all. */
@Component({
  selector: 'app-navbar-drawer',
  imports: [NavbarLinksComponent, NgTemplateOutlet, RouterLink, SiteLinkDirective, SvgIconComponent],
  templateUrl: './navbar-drawer-component.html',
  styleUrl: './navbar-drawer-component.scss',
})
export class NavbarDrawerComponent {
  private readonly appStateActions = inject(AppStateActions);
  private readonly browserLauncherService = inject(BrowserLauncherService);
  protected readonly environment = environment;
  /**
   * Holds the function rather than its answer, so a call from the template asks anew.
   */
  protected readonly onCateringSite = onCateringSite;

  @Input({ required: true }) navbar!: CustomNavbarComponent;

  handleOnLogout(): void {
    void this.appStateActions.userLoggedOut();
  }

  launchBrowserWithService(address = ''): void {
    void this.browserLauncherService.launchBrowser(address);
  }
}
