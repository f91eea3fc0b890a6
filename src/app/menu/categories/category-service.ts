import { Injectable, Injector, type OnDestroy, inject } from '@angular/core';
import { Router } from '@angular/router';
import { BehaviorSubject, type Subscription, combineLatest, filter, take } from 'rxjs';
import { Category } from '../../core/models/menu/category';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { categoriesWithProducts } from '../../core/models/menu/listed-categories';
import { dialogScript } from '../../ui/dialog/dialog-script';

/** The categories of a menu as a flat, ordered list. Each menu has a service of its own. */
@Injectable({ providedIn: 'root' })
export class CategoryService implements OnDestroy {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);

  readonly categories$ = new BehaviorSubject<Category[]>([]);

  private listing?: Subscription;

  ngOnDestroy(): void {
    this.listing?.unsubscribe();
  }

  /** Lists the chain-wide menu or the selected store's, as soon as it is there. */
  setCategories(isGlobal: boolean): void {
    const { globalMenu, selectedMenu } = this.appStateSelectors;
    const menu = (isGlobal ? globalMenu : selectedMenu).pipe(filter(Boolean), take(1));
    this.listing?.unsubscribe();
    this.listing = combineLatest([menu, this.localAppStateSelectors.categoryOrder]).subscribe(([{ categories }]) =>
      this.categories$.next(this.getCategoriesOrdered(this.getCategoriesFlattened(categories))),
    );
  }

  /** What guests may see, categories that only group others replaced by those. */
  getCategoriesFlattened(categories: Category[]): Category[] {
    return categoriesWithProducts(categories)
      .filter((category) => !category.hiddenCategory())
      .map((category) => Object.assign(new Category(), category, { showMore: false }));
  }

  /** Those that the state's order names come first; the others keep the order of the menu. */
  getCategoriesOrdered(categories: Category[]): Category[] {
    const order = this.localAppStateSelectors.snapshot.categoryOrder ?? [];
    const rank = ({ slug }: Category): number => (order.includes(slug!) ? order.indexOf(slug!) : order.length);
    return [...categories].sort((one, other) => rank(one) - rank(other));
  }

  async showAllCategoriesModal(activeCategory?: Category, showMenuLink = true): Promise<void> {
    const script = await dialogScript(import('../menu-dialogs'));
    if (!script) return;
    const list = { activeCategory, categories: this.categories$.value, showMenuLink, basePath: this.getBasePath() };
    await this.injector.get(script.MenuDialogs).showAllCategories(list, () => this.routeBackToMenu(activeCategory?.id));
  }

  /** Back to the whole menu, at the category. */
  routeBackToMenu(categoryId?: number): void {
    void this.router.navigateByUrl(this.getBasePath(), { state: { categoryId } });
  }

  getBasePath(): string {
    const slug = this.appStateSelectors.snapshot.selectedLocation?.slug;
    return slug ? `/location/${slug}/menu` : '/menu';
  }
}
