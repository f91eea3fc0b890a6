import { ChangeDetectionStrategy, Component, ElementRef, ViewChild, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { CategoryNavigation } from '../categories/category-navigation';
import { CategoryService } from '../categories/category-service';
import { CateringSwitch } from '../catering-switch';
import { NO_STORE, categoryEvent, cateringEntryEvent, cateringListEvent } from '../menu-events';
import { MenuScreenComponent } from '../menu-screen/menu-screen-component';
import { type MenuSection, menuSections } from '../menu-screen/menu-section';
import { MenuPopups } from '../pop-ups/menu-popups';
import { GlobalMenuCategoryPageBase } from './global-menu-category-page-base';

const PLACE = 'Global Menu';

/** The chain-wide menu, for guests who have not chosen a store yet. */
@Component({
  selector: 'app-custom-global-menu-layout',
  imports: [IonContent, MenuScreenComponent],
  template: `
    <ion-content [scrollEvents]="true" (ionScrollEnd)="setNavbarScroll()">
      <app-menu-screen
        name="global-menu"
        anchor="_global-menu_header_zone"
        [sections]="sections"
        [selectedSlug]="navigation.selectedSlug"
        [imagePath]="selectedMenu?.imagepath"
        [store]="selectedLocation"
        [isGlobalMenu]="true"
        [isCateringMenu]="isCateringMenu"
        [entered]="entered"
        (categoryClick)="categoryClick($event)"
        (openCatering)="openCatering($event)"
      />
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomGlobalMenuLayoutComponent extends GlobalMenuCategoryPageBase {
  private readonly categoryService = inject(CategoryService);
  private readonly storeCurrencyService = inject(StoreCurrencyService);
  private readonly menuPopups = inject(MenuPopups);
  private readonly cateringSwitch = inject(CateringSwitch);

  @ViewChild(IonContent) private readonly content!: IonContent;
  readonly navigation = new CategoryNavigation(
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement,
    '_global-menu_header_zone',
  );
  readonly isCateringMenu = window.location.href.includes('catering');
  sections: MenuSection[] | null = null;
  private selectedCategoryName?: string;
  private isShown = false;
  /** The category of the address, until the page has scrolled there: a guest who comes back finds the page as it was. */
  private awaitedSlug: string | null = null;

  override ngOnInit(): void {
    super.ngOnInit();
    this.awaitedSlug = this.routeParams['category'] ?? null;
    this.categoryService.setCategories(true);
    this.subscriptions.add(
      this.categoryService.categories$.subscribe((categories) => {
        if (!categories.length || !this.selectedMenu) return;
        this.sections = menuSections(categories, this.selectedMenu, {
          isCateringMenu: this.isCateringMenu,
          link: (category, product) => ['menu', category.slug ?? '', product.slug ?? ''],
        });
        this.navigation.selectedSlug ??= this.awaitedSlug ?? this.sections[0].slug;
        this.cd.markForCheck();
      }),
    );
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.isShown = true;
    if (matchMedia('(min-width: 1024px)').matches) return;
    const { authentication } = this.appStateSelectors.snapshot;
    void this.menuPopups.getModalPopup(!!authentication, () => this.isShown);
  }

  ionViewDidEnter(): void {
    this.entered = true;
    this.cd.markForCheck();
    if (this.awaitedSlug) void this.scrollToCategory(this.awaitedSlug);
    else this.later(250, () => this.setNavbarScroll()); // the page is being drawn
    this.awaitedSlug = null;
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.navigation.forgetReported();
  }

  /** The headings come with the menu, which may still be on its way. */
  async scrollToCategory(slug: string, attempt = 0): Promise<void> {
    if (await this.navigation.choose(slug, this.content, 800)) return;
    if (attempt < 10) this.later(150, () => void this.scrollToCategory(slug, attempt + 1));
  }

  async categoryClick(slug: string): Promise<void> {
    if (!this.navigation.heading(slug)) return;
    this.selectedCategoryName = this.sections?.find((section) => section.slug === slug)?.category.name;
    this.eventStateActions.genericEvent(categoryEvent('menu_category_click', this.selectedCategoryName, PLACE));
    this.addSeoData();
    await this.navigation.choose(slug, this.content, 1500);
  }

  /** Marks the category in view, and reports each one once a visit. */
  setNavbarScroll(): void {
    if (!this.isShown) return;
    const slugs = this.navigation.inView();
    if (this.navigation.follow(slugs)) this.cd.detectChanges();
    this.navigation.centreSelected();
    for (const slug of this.navigation.unreported(slugs)) {
      const category = this.sections?.find((section) => section.slug === slug)?.category;
      if (!this.isCateringMenu) {
        this.eventStateActions.genericEvent(categoryEvent('menu_category_view', category?.name, PLACE));
      } else if (category) {
        const currency = this.storeCurrencyService.currencyCode;
        this.eventStateActions.genericEvent(cateringListEvent(category, NO_STORE, currency));
      }
    }
  }

  openCatering(from: 'promotion' | 'note'): void {
    void this.cateringSwitch.confirmSwitchToCatering(this.isCateringMenu);
    const place = from === 'promotion' ? 'Menu - View Catering Menu' : 'Menu - Catering Menu';
    this.eventStateActions.genericEvent(cateringEntryEvent(place));
  }

  override addSeoData(): void {
    const name = this.selectedCategoryName;
    this.seoService.setCustomMetaData({
      title: name ? `${name} | Tarvo's Grillhouse` : "Tarvo's Grillhouse Online Food & Drinks Menu",
      description: name
        ? `At Tarvo's there's a dish for everyone. Explore our ${name} menu and order online for pickup or delivery today.`
        : "Discover the whole Tarvo's menu: burgers pressed on a hot griddle, crispy chicken sandwiches, fries and thick shakes.",
    });
  }
}
