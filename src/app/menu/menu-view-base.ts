import { ChangeDetectorRef, Directive, ElementRef, type OnDestroy, ViewChild, inject } from '@angular/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslateService } from '@ngx-translate/core';
import { Subscription, timer } from 'rxjs';
import type { Category } from '../core/models/menu/category';
import type { Menu } from '../core/models/menu/menu';
import type { Product } from '../core/models/menu/product';
import type { Restaurant } from '../core/models/stores/restaurant';
import { BrowserLauncherService } from '../core/services/page/browser-launcher-service';
import { PaintService } from '../core/services/page/paint-service';
import { SeoService } from '../core/services/page/seo-service';
import { StoreCurrencyService } from '../core/services/store-currency-service';
import { settingsStore } from '../core/settings/settings-store';
import { AppStateActions } from '../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../core/state/app-state-selectors';
import { EventStateActions } from '../core/state/event-state-actions';
import { showsCatering } from '../core/util/addresses/catering-site';
import { failureMessage } from '../core/util/failures';
import { LoggerService } from '../core/util/logger-service';
import { SiteLinks } from '../ui/site-links/site-links';
import { CategoryNavigation, isWide } from './categories/category-navigation';
import type { OrderPlace } from '../product/tile/event-parts';
import { categoryEvent, cateringEntryEvent, cateringListEvent } from './menu-events';
import type { MenuSection } from './menu-screen/menu-section';
import { MenuPopups } from './pop-ups/menu-popups';

/** What the chain-wide menu and a store's menu have in common. It is part of the first download, so it is kept small. */
@Directive()
export abstract class MenuViewBase implements OnDestroy {
  protected readonly route = inject(ActivatedRoute);
  protected readonly router = inject(Router);
  protected readonly cd = inject(ChangeDetectorRef);
  protected readonly translate = inject(TranslateService);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly seoService = inject(SeoService);
  protected readonly logger = inject(LoggerService).for('MenuPageBase');
  protected readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly storeCurrencyService = inject(StoreCurrencyService);
  private readonly paintService = inject(PaintService);
  private readonly menuPopups = inject(MenuPopups);
  private readonly links = new SiteLinks();
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly environment = settingsStore;
  protected readonly subscriptions = new Subscription();

  @ViewChild(IonContent) protected readonly content!: IonContent;
  readonly navigation = new CategoryNavigation(this.page);
  readonly isCateringMenu = showsCatering();

  isGlobalMenu = false;
  selectedLocation: Restaurant | null = null;
  /** All that is sold. */
  selectedMenu: Menu | null = null;
  /** The categories as they show, for the category bar; null while the menu is on its way. */
  sections: MenuSection[] | null = null;
  routeParams: Params = {};
  /** The page has been in view. */
  entered = false;
  /** The guest sees this page. */
  pageViewStatus = false;
  private lastFocus: HTMLElement | null = null;

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  ionViewWillEnter(): void {
    this.pageViewStatus = true;
    if (this.entered) this.addSeoData(); // a guest who comes back would find the title of the page they left
    this.followRedirect();
    if (isWide()) return;
    const { authentication } = this.appStateSelectors.snapshot;
    void this.menuPopups.getModalPopup(!!authentication, () => this.pageViewStatus);
  }

  ionViewDidEnter(): void {
    this.entered = true;
    this.cd.markForCheck();
    // Both measure the page, which in the middle of its entering would be laid out twice.
    void this.paintService.painted().then(() => {
      if (!this.pageViewStatus) return;
      this.navigation.centreSelected();
      this.returnFocus();
    });
    this.showPlace();
  }

  ionViewWillLeave(): void {
    this.pageViewStatus = false;
    this.navigation.forgetReported();
    this.lastFocus = this.page.querySelector(':focus');
  }

  /** Loads what the address names; tells the guest when that fails. */
  abstract loadMenu(): Promise<void>;

  abstract addSeoData(): void;

  /** Where the page's events happen: the name of its store, and the facts of an order there. */
  protected abstract eventPlace(): { name: string | null | undefined; order: OrderPlace };

  /** Marks the category in view, and reports each one once a visit. */
  setNavbarScroll(): void {
    if (!this.pageViewStatus) return;
    const slugs = this.navigation.inView();
    if (this.navigation.follow(slugs)) this.cd.detectChanges();
    this.navigation.centreSelected();
    for (const slug of this.navigation.unreported(slugs)) this.reportCategory(this.categoryOf(slug));
  }

  /** To the catering site, which has a bag of its own: guests who would leave a filled one behind are asked first. */
  async confirmSwitchToCatering(): Promise<void> {
    if (this.links.basketHasItems()) await this.links.warningModal(this.isCateringMenu);
    else await this.browserLauncherService.launchBrowser(`${this.environment.cateringbaseUrl}/menu`);
  }

  openCatering(from: 'promotion' | 'note'): void {
    void this.confirmSwitchToCatering();
    const place = from === 'promotion' ? 'Menu - View Catering Menu' : 'Menu - Catering Menu';
    this.eventStateActions.genericEvent(cateringEntryEvent(place));
  }

  getRouterLink(category?: Category | null, product?: Product | null): string[] {
    const menu = this.isGlobalMenu ? ['/menu'] : ['/location', this.selectedLocation?.slug ?? '', 'menu'];
    return [...menu, category?.slug, category && product?.slug].filter((part) => part != null);
  }

  /** Absent for the catering block. */
  protected categoryOf(slug: string): Category | undefined {
    return this.sections?.find((section) => section.slug === slug)?.category;
  }

  protected reportClick(category: Category | undefined): void {
    const { name } = this.eventPlace();
    this.eventStateActions.genericEvent(categoryEvent('menu_category_click', category?.name, name));
  }

  protected reportCategory(category: Category | undefined): void {
    const { name, order } = this.eventPlace();
    if (!this.isCateringMenu) {
      this.eventStateActions.genericEvent(categoryEvent('menu_category_view', category?.name, name));
    } else if (category) {
      const currency = this.storeCurrencyService.currencyCode;
      this.eventStateActions.genericEvent(cateringListEvent(category, order, currency));
    }
  }

  /** The page has come into view and is being drawn. */
  protected showPlace(): void {
    this.later(250, () => this.setNavbarScroll());
  }

  /** A guest with a keyboard goes on where they were, unless they have pressed something outside this page since. */
  private returnFocus(): void {
    if (!this.lastFocus) return; // the question below has the browser lay out the page
    const focused = document.activeElement as HTMLElement | null;
    const isHere = this.page.contains(focused) && !focused!.matches('h1'); // which has it when nothing else did
    // On a slow device, the page that they have left still stands beside this one.
    const isInFrame = !!focused?.offsetParent && !this.page.parentElement?.contains(focused);
    if (!isHere && !isInFrame) this.lastFocus.focus({ preventScroll: true });
  }

  /** Opens what the guest had chosen before they chose the store. */
  private followRedirect(): void {
    const { productRedirect, categoryRedirect, selectedLocation: store } = this.appStateSelectors.snapshot;
    if (!store?.slug) return;
    const menu = ['/location', store.slug, 'menu'];
    if (productRedirect) {
      this.appStateActions.clearProductRedirect();
      void this.router.navigate([...menu, productRedirect.category_slug, productRedirect.product_slug]);
    } else if (categoryRedirect) {
      this.appStateActions.clearCategoryRedirect();
      void this.router.navigate([...menu, categoryRedirect.category_slug]);
    }
  }

  /** Runs the step after a while, unless the page is gone by then. */
  protected later(milliseconds: number, step: () => void): void {
    this.subscriptions.add(timer(milliseconds).subscribe(step));
  }

  /** The alert leads on, whatever the guest answers: a page without a menu has nothing to press. */
  protected async offerWayOn(problem: unknown): Promise<void> {
    const { isKiosk } = this.environment;
    const again = await this.appStateActions.ask({
      title: this.translate.instant('Error.something_wrong'),
      description: failureMessage(problem, 'The menu could not be loaded.'),
      button: 'Try Again',
      closeButton: isKiosk ? undefined : this.translate.instant('Common.Labels.choose_a_location'),
    });
    if (again || isKiosk) await this.loadMenu();
    else await this.router.navigateByUrl('/order/finder');
  }

  /** Other pages may have come over this one while it was waiting. */
  protected isAtItsAddress(): boolean {
    return this.router.url.startsWith(this.isGlobalMenu ? '/menu' : `/location/${this.routeParams['slug']}/menu`);
  }
}
