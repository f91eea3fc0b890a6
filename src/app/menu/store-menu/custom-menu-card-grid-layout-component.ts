import { ChangeDetectionStrategy, Component, type Type, inject } from '@angular/core';
import { Meta } from '@angular/platform-browser';
import type { Params } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import type { ModeSelectionBase, OrderSetupStep } from '../../bag/order-setup/mode-selection-base';
import type { Category } from '../../core/models/menu/category';
import type { Menu } from '../../core/models/menu/menu';
import type { Product } from '../../core/models/menu/product';
import { ModifierCacheService } from '../../product/form/modifier-cache-service';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { CATERING } from '../categories/category-navigation';
import { categoriesWithProducts } from '../../core/models/menu/listed-categories';
import { townText } from '../../core/util/addresses/address-text';
import { placeOf } from '../../product/tile/event-parts';
import { MenuPageBase } from '../menu-page-base';
import { MenuScreenComponent } from '../menu-screen/menu-screen-component';
import { type MenuSection, menuSections } from '../menu-screen/menu-section';
import { OrderStripComponent } from '../order-strip/order-strip-component';

/** The menu of one store: all its categories, or the one in the address. */
@Component({
  selector: 'app-custom-menu-card-grid-layout',
  imports: [IonContent, MenuScreenComponent, OrderStripComponent],
  template: `
    <ion-content [scrollEvents]="true" (ionScrollEnd)="setNavbarScroll()">
      <app-menu-screen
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
        (pointAt)="prefetchProductModifiers($event)"
      >
        @if (basket && selectedLocation) {
          <app-order-strip
            wide
            [basket]="basket"
            [store]="selectedLocation"
            (changeMode)="showTimeModeSelection('handoff')"
          />
        }
        @if (basket && selectedLocation) {
          <app-order-strip
            [basket]="basket"
            [store]="selectedLocation"
            (changeMode)="showTimeModeSelection('handoff')"
          />
        } @else if (!sections || retrievingLocation) {
          <div class="strip-place"></div>
        }
      </app-menu-screen>
    </ion-content>
  `,
  // Keeps the heading from moving down when the order strip comes.
  styles: `
    .strip-place {
      height: var(--target);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomMenuCardGridLayoutComponent extends MenuPageBase {
  private readonly meta = inject(Meta);
  private readonly modifierCache = inject(ModifierCacheService);

  /** The sections whose tiles show. */
  shown: MenuSection[] | null = null;
  /** The category that a link has asked for, once it was followed. */
  private followedSlug: string | null = null;

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    this.togglePopover();
  }

  override setActiveMenu(): void {
    super.setActiveMenu();
    if (!this.activeMenu) return;
    this.sections = menuSections(this.activeMenu.categories, this.selectedMenu!, {
      isCateringMenu: this.isCateringMenu,
      link: (category, product) => this.getRouterLink(category, product),
      isDisabled: (product) => this.isDisabled(product),
    });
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
    this.reportClick(this.categoryOf(slug));
    if (this.routeParams['category']) {
      await this.router.navigate(this.getRouterLink(), { queryParams: { category_slug: slug } });
    } else {
      this.cd.markForCheck();
      await this.navigation.scrollToCategory(slug, this.content, 1500);
    }
  }

  /** Fetches the options of a product that the guest is about to open: its page then shows at once. */
  prefetchProductModifiers(product: Product): void {
    const store = this.selectedLocation ?? this.basket?.restaurant;
    const { id } = product;
    if (!store || !id || this.isDisabled(product)) return;
    const groups = this.modifierCache.load(id, () => this.appStateActions.getModifiers(store, product, false));
    groups.catch(() => null); // the product's page asks again
  }

  isDisabled(product: Product): boolean {
    return !product.isOnOffer(this.basket);
  }

  /** Catering is ordered from another store at most, so its guests choose that. */
  override async showTimeModeSelection(mode?: OrderSetupStep): Promise<void> {
    if (this.isCateringMenu) {
      await this.router.navigateByUrl('/order/finder');
      return;
    }
    await this.showTimeModeSelectionModal(mode, true).catch(() => undefined); // the order stays as it was
  }

  /** What the guest has settled; rejects when they close the dialog instead. Brings the dialog with it. */
  async showTimeModeSelectionModal(
    currentMode: OrderSetupStep = 'time',
    beginOrderFlow = false,
    errMessage?: string,
    component?: Type<ModeSelectionBase>,
  ): Promise<unknown> {
    const scripts = await dialogScript(
      Promise.all([
        import('../../bag/order-setup/shared-component-service'),
        import('../../bag/order-setup/custom-mode-selection-component'),
      ]),
    );
    if (!scripts) return Promise.reject(null);
    const [{ SharedComponentService }, { CustomModeSelectionComponent }] = scripts;
    const inputs = { currentMode, beginOrderFlow, errMessage };
    return this.injector.get(SharedComponentService).showOrderSetup(inputs, component ?? CustomModeSelectionComponent);
  }

  override addSeoData(): void {
    const { selectedCategory: category, selectedLocation: store } = this;
    const hasLeft = this.entered && !this.pageViewStatus; // the title belongs to the page that the guest is on now
    if (!store || hasLeft) return;
    const { name, city, state, id } = store;
    const place = townText(store);
    const { vendorName } = this.environment;
    const ofStore = {
      title: `${name} ${place} | #${id} | ${vendorName}`,
      description: `Are you hungry? See all the delicious menu items available at the ${name} #${id} location in ${place}.`,
    };
    const ofCategory = category && {
      title: `${category.name} - ${name}, ${city} ${state} - Online Ordering | ${vendorName}`,
      description: `Order ${category.name} online from ${name} in ${city}, ${state}`,
    };
    this.seoService.setCustomMetaData(ofCategory ?? ofStore);
    this.meta.updateTag({ property: 'og:title', content: ofStore.title });
    this.meta.updateTag({ property: 'og:description', content: ofStore.description });
  }

  protected override eventPlace() {
    return { name: this.selectedLocation?.name, order: placeOf(this.basket) };
  }

  protected override reportCategory(category: Category | undefined): void {
    super.reportCategory(category);
    if (!this.isCateringMenu) this.reportImpressions(category);
  }

  protected override showMenu(menu: Menu): void {
    super.showMenu(menu);
    this.markFirstCategory();
  }

  protected override previewMenu(menu: Menu): void {
    super.previewMenu(menu);
    this.markFirstCategory();
  }

  private markFirstCategory(): void {
    if (this.queryParams['category_slug']) return;
    this.navigation.selectedSlug ??= this.shown?.[0]?.slug ?? null;
  }

  protected override readQuery(params: Params): void {
    super.readQuery(params);
    // Each link counts anew; a guest who steps back through the history finds the page as they left it.
    if (this.router.currentNavigation()?.trigger !== 'popstate') this.followedSlug = null;
    if (this.activeMenu && params['category_slug']) this.followCategorySlug();
  }

  /** Those of the category in the address, else all. */
  private showSections(): void {
    const own = this.selectedCategory ? categoriesWithProducts([this.selectedCategory]).map(({ slug }) => slug) : [];
    const sections = this.sections?.filter(({ slug }) => own.includes(slug));
    this.shown = sections?.length ? sections : this.sections;
    this.cd.markForCheck();
  }

  /** Once for each link: later changes of the menu leave the guest where they are. */
  private followCategorySlug(): void {
    const slug: string = this.queryParams['category_slug'];
    if (slug === this.followedSlug) return;
    this.followedSlug = slug;
    const known = this.categoryOf(slug) ? slug : CATERING;
    if (known === slug || !this.isCateringMenu) this.later(500, () => void this.categoryClick(known));
  }
}
