/*
 * Shows the chain-wide menu as one page of sections and scrolls it to the category a guest asks
 * for, by address or by click. The sections need both the menu, which the base class keeps in
 * selectedMenu, and the categories from CategoryService. A category in the address waits in
 * awaitedSlug until there are sections to scroll to, and is used for one scroll. A click also
 * gives the page the title of its category.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { Category } from '../../core/models/menu/category';
import { CategoryService } from '../categories/category-service';
import { NO_STORE } from '../../product/tile/event-parts';
import { MenuScreenComponent } from '../menu-screen/menu-screen-component';
import { menuSections } from '../menu-screen/menu-section';
import { GlobalMenuCategoryPageBase } from './global-menu-category-page-base';

/** The chain-wide menu, for guests who have not chosen a store yet. */
@Component({
  selector: 'app-custom-global-menu-layout',
  imports: [IonContent, MenuScreenComponent],
  template: `
    <ion-content [scrollEvents]="true" (ionScrollEnd)="setNavbarScroll()">
      <app-menu-screen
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

  private selectedCategoryName?: string;
  /** The category of the address, until the page has scrolled there: a guest who comes back finds the page as it was. */
  private awaitedSlug: string | null = null;

  override ngOnInit(): void {
    super.ngOnInit();
    // The base class has just subscribed to the route's params, which emit at once, so routeParams
    // is filled by now. An address without a category gives null.
    this.awaitedSlug = this.routeParams['category'] ?? null;
    this.categoryService.setCategories(true);
    this.subscriptions.add(this.categoryService.categories$.subscribe((categories) => this.showCategories(categories)));
  }

  async categoryClick(slug: string): Promise<void> {
    const category = this.categoryOf(slug);
    this.selectedCategoryName = category?.name;
    this.reportClick(category);
    this.addSeoData();
    await this.navigation.scrollToCategory(slug, this.content, 1500);
  }

  override addSeoData(): void {
    // Clicks alone set this name, so the general text stands until the first one. After a click on
    // "Fries" the title is "Fries | Tarvo's Grillhouse".
    const name = this.selectedCategoryName;
    this.seoService.setCustomMetaData({
      title: name ? `${name} | Tarvo's Grillhouse` : "Tarvo's Grillhouse Online Food & Drinks Menu",
      description: name
        ? `At Tarvo's there's a dish for everyone. Explore our ${name} menu and order online for pickup or delivery today.`
        : "Discover the whole Tarvo's menu: burgers pressed on a hot griddle, crispy chicken sandwiches, fries and thick shakes.",
    });
  }

  protected override eventPlace() {
    return { name: 'Global Menu', order: NO_STORE };
  }

  protected override showPlace(): void {
    // Without sections the slug is kept, and showCategories calls again once it has built them.
    if (!this.sections || !this.awaitedSlug) return super.showPlace();
    void this.navigation.scrollToCategory(this.awaitedSlug, this.content, 800);
    this.awaitedSlug = null;
  }

  private showCategories(categories: Category[]): void {
    if (!categories.length || !this.selectedMenu) return;
    this.sections = menuSections(categories, this.selectedMenu, {
      isCateringMenu: this.isCateringMenu,
      link: (category, product) => ['menu', category.slug ?? '', product.slug ?? ''],
    });
    // A category that the menu doesn't have must not be waited for; the first section takes its
    // place below.
    if (this.awaitedSlug && !this.categoryOf(this.awaitedSlug)) this.awaitedSlug = null;
    // A selection made earlier survives when the categories arrive again.
    this.navigation.selectedSlug ??= this.awaitedSlug ?? this.sections[0].slug;
    // With OnPush, a change that comes from a subscription is not drawn without this.
    this.cd.markForCheck();
    if (this.entered) this.showPlace();
  }
}
