import { NgComponentOutlet } from '@angular/common';
import { Component, type ElementRef, Injector, Input, type Type, ViewChild, inject } from '@angular/core';
import { NavigationEnd, RouterLink } from '@angular/router';
import { filter, startWith } from 'rxjs';
import { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../../core/state/local-app-state-actions';
import { onCateringSite } from '../../../core/util/addresses/catering-site';
import { ModalPanelDirective } from '../../../ui/dialog/modal-panel-directive';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { SiteLinks } from '../../../ui/site-links/site-links';
import { HeaderBase } from './header-base';
import { NavbarLinksComponent } from './navbar-links-component';

/** Pages away from ordering, which offer a way back to it. */
const ORDER_NOW_PAGES = [
  'account',
  'settings',
  'my-rewards',
  'recents',
  'favorites',
  'confirmation',
  'rewards-history',
];

/** How long the drawer slides, before it can take the focus. */
const DRAWER_TIME = 500;

/** After this time what the drawer holds is fetched ahead. */
const DRAWER_PRELOAD = 5000;

const drawerFile = () => import('./navbar-drawer-component');

/** The site header: bar, dropdowns and drawer. */
@Component({
  selector: 'app-custom-navbar',
  imports: [ModalPanelDirective, NavbarLinksComponent, NgComponentOutlet, RouterLink, SvgIconComponent],
  templateUrl: './custom-navbar-component.html',
  styleUrl: './custom-navbar-component.scss',
  host: { '(document:keydown)': 'handleKeyboardEvent($event)' },
})
export class CustomNavbarComponent extends HeaderBase {
  private readonly eventStateActions = inject(EventStateActions);
  private readonly injector = inject(Injector);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  readonly links = new SiteLinks();
  readonly isKiosk = this.environment.isKiosk === true;

  @Input() offline = false;

  @ViewChild('menuButton') private menuButton?: ElementRef<HTMLElement>;
  @ViewChild('navbarAuth') private navbarAuth?: ElementRef<HTMLElement>;
  @ViewChild('navbarCloseBtn') private navbarCloseBtn?: ElementRef<HTMLElement>;
  /** What the drawer holds, from its first opening on. */
  protected drawer?: Type<unknown>;
  protected drawerFailed = false;

  cateringDropdownOpen = false;
  aboutDropdownOpen = false;
  displayOrderNowCTA = false;
  isMenu = false;
  isCatering = false;
  isLocation = false;
  isAbout = false;
  isRewards = false;
  private testCount = 0;

  constructor() {
    super();
    const arrivals = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    this.subscriptions.add(arrivals.pipe(startWith(null)).subscribe(() => this.setMenuActiveState()));
    const preload = setTimeout(() => drawerFile().catch(() => undefined), DRAWER_PRELOAD); // its opening tries again
    this.subscriptions.add(() => clearTimeout(preload));
  }

  // --- The bar ---

  setMenuActiveState(): void {
    const [address] = this.router.url.split(/[?#]/);
    const page = address.split('/').at(-1);
    this.displayOrderNowCTA = ORDER_NOW_PAGES.some((name) => address.includes(name));
    this.isMenu = page === 'menu' && !onCateringSite();
    this.isCatering = page === 'menu' && onCateringSite();
    this.isRewards = page === 'rewards';
    this.isAbout = page === 'about';
    this.isLocation = address === '/order/finder' || address === '/location';
  }

  /** Lines that the guest put into the bag; all of them until the menu tells which it hides, such as cutlery. */
  getBasketTotalProducts(): number {
    return this.basket?.getTotalProducts() ?? this.basket?.products?.length ?? 0;
  }

  get firstName(): string {
    return this.authentication?.firstName || this.authentication?.firstname || '';
  }

  toggleCateringDropdown(): void {
    this.cateringDropdownOpen = !this.cateringDropdownOpen;
    this.aboutDropdownOpen = false;
  }

  toggleAboutDropdown(): void {
    this.aboutDropdownOpen = !this.aboutDropdownOpen;
    this.cateringDropdownOpen = false;
  }

  closeNavDropdowns(): void {
    this.cateringDropdownOpen = false;
    this.aboutDropdownOpen = false;
  }

  onOrderCateringNavClick(): void {
    this.orderCatering('Header - Catering Menu');
  }

  onCateringMenuDrawerNavClick(): void {
    this.orderCatering('Menu - Catering Menu');
  }

  logoClick(event: Event): void {
    void this.triggerTestEvent();
    if (!this.isKiosk) return;
    event.preventDefault();
    void this.router.navigateByUrl('/menu');
  }

  /** Five quick taps on the logo send a test event, except in production. */
  async triggerTestEvent(): Promise<void> {
    this.closeNavDropdowns();
    this.testCount++;
    if (this.environment.production || this.testCount !== 5) {
      setTimeout(() => (this.testCount = 0), 2000);
      return;
    }
    this.testCount = 0;
    const { CustomAnalyticsService } = await import('../../services/analytics/custom-analytics-service');
    this.injector.get(CustomAnalyticsService).sendTestEvent('123');
  }

  // --- The drawer ---

  override toggleMobileMenu(): void {
    this.closeNavDropdowns();
    super.toggleMobileMenu();
    if (this.mobileMenuOpen && !this.drawer) void this.loadDrawer();
    this.localAppStateActions.setLocationDrawerState(false);
    setTimeout(() => this.navbarCloseBtn?.nativeElement.focus(), DRAWER_TIME); // a closed drawer takes no focus
  }

  protected async loadDrawer(): Promise<void> {
    this.drawerFailed = false;
    try {
      this.drawer = (await drawerFile()).NavbarDrawerComponent;
    } catch {
      this.drawerFailed = true;
    }
  }

  override closeMobileMenu(): void {
    this.closeNavDropdowns();
    if (this.mobileMenuOpen) setTimeout(() => this.returnFocus(), DRAWER_TIME);
    super.closeMobileMenu();
  }

  protected get isDropdownOpen(): boolean {
    return this.cateringDropdownOpen || this.aboutDropdownOpen;
  }

  handleKeyboardEvent(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || !this.isDropdownOpen) return;
    event.preventDefault(); // the drawer stays open for a second Escape
    this.closeNavDropdowns();
  }

  /** To the button that opens the drawer at this width, unless the page that follows has taken the focus. */
  private returnFocus(): void {
    if (this.mobileMenuOpen || document.activeElement !== document.body) return;
    for (const opener of [this.navbarAuth, this.menuButton]) opener?.nativeElement.focus(); // one of them is hidden
  }

  private orderCatering(entry_location: string): void {
    this.links.switchToCatering();
    const event_name = 'catering_order_entry';
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name, params: { entry_location } }));
  }
}
