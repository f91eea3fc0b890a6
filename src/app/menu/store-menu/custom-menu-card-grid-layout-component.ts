import { ChangeDetectionStrategy, Component, ElementRef, ViewChild, inject } from '@angular/core';
import { Meta } from '@angular/platform-browser';
import type { Params } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import type { Menu } from '../../core/models/menu';
import { hasMetadata } from '../../core/models/menu-metadata';
import type { Product } from '../../core/models/product';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { CATERING, CategoryNavigation } from '../categories/category-navigation';
import { categoriesWithProducts } from '../categories/listed-categories';
import { CateringSwitch } from '../catering-switch';
import { categoryEvent, cateringEntryEvent, cateringListEvent, placeOf } from '../menu-events';
import { MenuPageBase } from '../menu-page-base';
import { MenuScreenComponent } from '../menu-screen/menu-screen-component';
import { type MenuSection, menuSections } from '../menu-screen/menu-section';
import { OrderStripComponent } from '../order-strip/order-strip-component';
import { MenuPopups } from '../pop-ups/menu-popups';

/** The menu of one store: all its categories, or the one in the address. */
@Component({
  selector: 'app-custom-menu-card-grid-layout',
  imports: [IonContent, MenuScreenComponent, OrderStripComponent],
  template: `
    <ion-content [scrollEvents]="true" (ionScrollEnd)="setNavbarScroll()">
      <app-menu-screen
        name="menu"
        anchor="_header_zone"
        [sections]="sections"
        [shown]="shown"
        [alone]="!!routeParams['category'] && shown?.length === 1"
        [selectedSlug]="navigation.selectedSlug"
        [imagePath]="activeMenu?.imagepath"
        [store]="selectedLocation"
        [isCateringMenu]="isCateringMenu"
        [entered]="entered"
        (categoryClick)="categoryClick($event)"
        (openCatering)="openCatering($event)"
      >
        @if (basket && selectedLocation) {
          <app-order-strip wide [basket]="basket" [store]="selectedLocation" (changeMode)="showTimeModeSelection()" />
        }
        @if (basket && selectedLocation) {
          <app-order-strip [basket]="basket" [store]="selectedLocation" (changeMode)="showTimeModeSelection()" />
        }
      </app-menu-screen>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomMenuCardGridLayoutComponent extends MenuPageBase {
  private readonly meta = inject(Meta);
  private readonly storeCurrencyService = inject(StoreCurrencyService);
  private readonly menuPopups = inject(MenuPopups);
  private readonly cateringSwitch = inject(CateringSwitch);

  @ViewChild(IonContent) private readonly content!: IonContent;
  readonly navigation = new CategoryNavigation(
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement,
    '_header_zone',
  );
  readonly isCateringMenu = window.location.href.includes('catering');

  /** All categories of the active menu, for the category bar. */
  sections: MenuSection[] | null = null;
  /** Those whose tiles show. */
  shown: MenuSection[] | null = null;
  /** The guest sees this page. */
  pageViewStatus = false;
  /** The category that a link has asked for, once it was followed. */
  private followedSlug: string | null = null;

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.pageViewStatus = true;
    if (matchMedia('(min-width: 1024px)').matches) return;
    const { authentication } = this.appStateSelectors.snapshot;
    void this.menuPopups.getModalPopup(!!authentication, () => this.pageViewStatus);
  }

  ionViewDidEnter(): void {
    this.entered = true;
    this.cd.markForCheck();
    this.navigation.centreSelected();
    this.togglePopover();
    this.later(250, () => this.setNavbarScroll());
  }

  ionViewWillLeave(): void {
    this.pageViewStatus = false;
    this.navigation.forgetReported();
  }

  override setActiveMenu(): void {
    super.setActiveMenu();
    this.showSections();
  }

  /** A link may name a category to scroll to; the address may name one to show alone. */
  override selectCategory(): void {
    if (this.queryParams['category_slug']) {
      this.followCategorySlug();
      this.addSeoData();
      return;
    }
    super.selectCategory();
    this.showSections();
    this.later(1000, () => this.setNavbarScroll());
  }

  /** Scrolls to the category, or to the whole menu first where the page shows one category alone. */
  async categoryClick(slug: string): Promise<void> {
    if (!this.activeMenu || !this.selectedLocation) return;
    const category = this.sections?.find((section) => section.slug === slug)?.category;
    const place = this.selectedLocation.name;
    this.eventStateActions.genericEvent(categoryEvent('menu_category_click', category?.name, place));
    if (!this.routeParams['category'] && this.navigation.heading(slug)) {
      this.cd.markForCheck();
      await this.navigation.choose(slug, this.content, 1500);
    } else {
      await this.router.navigate(this.getRouterLink(), { queryParams: { category_slug: slug } });
    }
  }

  /** Marks the category in view, and reports each one once a visit. */
  setNavbarScroll(): void {
    if (!this.pageViewStatus) return;
    const slugs = this.navigation.inView();
    if (this.navigation.follow(slugs)) this.cd.detectChanges();
    this.navigation.centreSelected();
    for (const slug of this.navigation.unreported(slugs)) this.reportCategory(slug);
  }

  isDisabled(product: Product): boolean {
    if (product.availability?.isdisabled) return true;
    const mode = this.basket?.getDeliveryMode();
    return !!mode && hasMetadata(product.metadata, 'unavailablehandoffmode', mode);
  }

  showTimeModeSelection(): void {
    void this.router.navigateByUrl('/order/finder');
  }

  openCatering(from: 'promotion' | 'note'): void {
    void this.cateringSwitch.confirmSwitchToCatering(this.isCateringMenu);
    const place = from === 'promotion' ? 'Menu - View Catering Menu' : 'Menu - Catering Menu';
    this.eventStateActions.genericEvent(cateringEntryEvent(place));
  }

  override addSeoData(): void {
    const { selectedCategory: category, selectedLocation: store } = this;
    if (!store) return;
    const { name, city, state, zip, id } = store;
    const { vendorName } = this.environment;
    const ofStore = {
      title: `${name} ${city}, ${state} ${zip} | #${id} | ${vendorName}`,
      description: `Are you hungry? See all the delicious menu items available at the ${name} #${id} location in ${city}, ${state} ${zip}.`,
    };
    const ofCategory = category && {
      title: `${category.name} - ${name}, ${city} ${state} - Online Ordering | ${vendorName}`,
      description: `Order ${category.name} online from ${name} in ${city}, ${state}`,
    };
    this.seoService.setCustomMetaData(ofCategory ?? ofStore);
    this.meta.updateTag({ property: 'og:title', content: ofStore.title });
    this.meta.updateTag({ property: 'og:description', content: ofStore.description });
  }

  protected override showMenu(menu: Menu): void {
    super.showMenu(menu);
    if (this.queryParams['category_slug']) return;
    this.navigation.selectedSlug ??= this.routeParams['category'] ?? this.sections?.[0]?.slug ?? null;
  }

  protected override readQuery(params: Params): void {
    super.readQuery(params);
    if (this.activeMenu && params['category_slug']) this.followCategorySlug();
  }

  private showSections(): void {
    const menu = this.activeMenu;
    if (!menu) return;
    this.sections = menuSections(menu.categories, this.selectedMenu!, {
      isCateringMenu: this.isCateringMenu,
      link: (category, product) => this.getRouterLink(category, product),
      isDisabled: (product) => this.isDisabled(product),
    });
    const own = this.selectedCategory ? categoriesWithProducts([this.selectedCategory]).map(({ slug }) => slug) : [];
    const sections = this.sections.filter(({ slug }) => own.includes(slug));
    this.shown = sections.length ? sections : this.sections;
    this.cd.markForCheck();
  }

  /** Once for each link: later changes of the menu leave the guest where they are. */
  private followCategorySlug(): void {
    const slug: string = this.queryParams['category_slug'];
    if (slug === this.followedSlug) return;
    this.followedSlug = slug;
    const isKnown = this.sections?.some((section) => section.slug === slug);
    this.later(500, () => void this.categoryClick(isKnown ? slug : CATERING)); // the headings are being drawn
  }

  private reportCategory(slug: string): void {
    const category = this.sections?.find((section) => section.slug === slug)?.category;
    if (this.isCateringMenu) {
      const currency = this.storeCurrencyService.currencyCode;
      if (category) this.eventStateActions.genericEvent(cateringListEvent(category, placeOf(this.basket), currency));
      return;
    }
    this.eventStateActions.genericEvent(
      categoryEvent('menu_category_view', category?.name, this.selectedLocation?.name),
    );
    this.reportImpressions(category);
  }
}
