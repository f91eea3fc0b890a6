import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { environment } from '../../core/settings/environment';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { onCateringSite } from '../../core/util/addresses/catering-site';
import { DialogOpener } from '../dialog/dialog-opener';
import { dialogScript } from '../dialog/dialog-script';
import type { SiteLink } from './site-link-directive';

type Target = SiteLink['target'];

const { URLs: urls = {} } = environment;

/**
 * Where the links of header and footer lead. The ordering site and its catering twin link across, each with a bag of its
 * own. Create it in a field of the component; it injects what it needs.
 */
export class SiteLinks {
  private readonly router = inject(Router);
  private readonly dialogOpener = inject(DialogOpener);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly browserLauncherService = inject(BrowserLauncherService);

  /** The site at which the page was opened; a category named "catering" may join the address later. */
  readonly isPersonalMenu = !onCateringSite();

  readonly networks = [
    { name: 'Facebook', address: environment.facebook_uri },
    { name: 'Twitter', address: environment.twitter_uri },
    { name: 'YouTube', address: environment.youtube_uri },
    { name: 'Pinterest', address: environment.pinterest_uri },
    { name: 'Instagram', address: environment.instagram_uri },
  ];

  basketHasItems(): boolean {
    return this.appStateSelectors.snapshot.basket?.isEmpty() === false;
  }

  /** Pages elsewhere, each in a tab of its own. */
  readonly outside = {
    aboutCatering: newTab('About catering', urls.aboutCatering),
    careers: newTab('Careers', urls.careers),
    franchising: newTab('Franchising', urls.franchising),
    merch: newTab('Merch', urls.merch),
    needHelp: newTab('Need help', urls.needHelp),
  };

  menu(): SiteLink {
    const href = onCateringSite() ? `${environment.mealTimeMenubaseUrl}/menu` : '/menu';
    return { href, target: '_self', label: this.ariaLabelMenuNav() };
  }

  /** `name` is the link's own text, such as "Order catering". */
  catering(name: string): SiteLink {
    return {
      href: this.orderCateringHref(),
      target: this.orderCateringLinkTarget(),
      label: this.ariaLabelCatering(name),
    };
  }

  aboutTarvos(): SiteLink {
    return { href: this.aboutTarvosHref(), target: this.brandSiteTarget(), label: this.ariaLabelAboutTarvos() };
  }

  rewards(): SiteLink {
    return { href: this.rewardsNavHref(), target: this.brandSiteTarget(), label: this.ariaLabelRewards() };
  }

  orderCateringHref(): string {
    return onCateringSite() ? '/menu' : `${environment.cateringbaseUrl}/menu`;
  }

  orderCateringLinkTarget(): Target {
    return onCateringSite() ? '_self' : '_blank';
  }

  aboutTarvosHref(): string {
    return `${environment.baseUrl}/about`;
  }

  rewardsNavHref(): string {
    return `${environment.baseUrl}/rewards`;
  }

  /** The target of both pages on the brand's site. */
  brandSiteTarget(): Target {
    return this.isPersonalMenu ? '_self' : '_blank';
  }

  /** The site that the logo leads to. */
  brandSite(): string {
    return (this.isPersonalMenu ? environment.baseUrl : environment.mealTimeMenubaseUrl) ?? '';
  }

  launchBrowser(address = '', target: Target = '_blank'): void {
    void this.browserLauncherService.launchBrowser(address, false, target);
  }

  /** To the menu of the ordering site, after a warning when that costs the guest a filled catering bag. */
  switchToPersonal(): void {
    if (!onCateringSite()) void this.router.navigateByUrl('/menu');
    else if (this.basketHasItems()) void this.warningModal(true);
    else this.launchBrowser(`${environment.mealTimeMenubaseUrl}/menu`, '_self');
  }

  switchToCatering(): void {
    if (onCateringSite()) void this.router.navigateByUrl('/menu');
    else if (this.basketHasItems()) void this.warningModal(false);
    else this.launchBrowser(`${environment.cateringbaseUrl}/menu`);
  }

  async warningModal(isCateringMenu: boolean): Promise<void> {
    const script = await dialogScript(import('../catering-warning/custom-warning-modal-component'));
    if (!script) return;
    await this.dialogOpener.open({
      component: script.CustomWarningModalComponent,
      componentProps: { isCateringMenu },
      cssClass: 'auto-height',
      htmlAttributes: {
        'aria-labelledby': 'catering-switch-warning-title',
        'aria-describedby': 'catering-switch-warning-desc',
      },
    });
  }

  ariaLabelMenuNav(): string {
    if (!onCateringSite()) return 'Menu, opens menu page on this site';
    return this.basketHasItems()
      ? 'Menu, opens a dialog to confirm switching to the regular menu because your bag has items'
      : 'Menu, opens the regular menu website';
  }

  ariaLabelCatering(name: string): string {
    if (onCateringSite()) return `${name}, go to regular menu on this site`;
    return this.basketHasItems()
      ? `${name}, opens a dialog to confirm switching to catering because your bag has items`
      : `${name}, opens the catering ordering website`;
  }

  ariaLabelAboutTarvos(): string {
    return `About Tarvo's, ${this.opens()}`;
  }

  ariaLabelRewards(): string {
    return `Rewards, ${this.opens()}`;
  }

  ariaLabelLocations(): string {
    return 'Locations, find a restaurant on this site, opens in the same tab';
  }

  private opens(): string {
    return this.isPersonalMenu ? 'opens on this site' : 'opens in a new tab';
  }
}

export function newTab(name: string, href?: string): SiteLink {
  return { href, target: '_blank', label: `${name}, opens in a new tab` };
}
