import { DOCUMENT, Injectable, type OnDestroy, inject } from '@angular/core';
import type { IonContent } from '@ionic/angular/ion-content';
import { BehaviorSubject, type Subscription, filter, interval, map, take, takeWhile, tap, throttleTime } from 'rxjs';
import { deviceStorage } from '../../core/util/browser-storage';

const PRODUCT_TO_SCROLL = 'menuProductIdToScroll';

/**
 * Follows the scrolling of a menu page that has an `app-categories-navbar` and numbered `category-section`s. The pages stay
 * in the document when others cover them, so the page element is looked up for every visit.
 */
@Injectable()
export class ScrollSpyService implements OnDestroy {
  private readonly document = inject(DOCUMENT);

  /** Number of the section under the navigation bar. */
  readonly activeSectionIndex$ = new BehaviorSubject(0);
  /** While a scroll to an anchor runs, the sections that it passes don't count. */
  readonly anchorScrollPending$ = new BehaviorSubject(false);

  readonly gapBeforeAnchoring = 10;
  readonly anchorScrollSpeed = 900;
  readonly throttleTime = 100;

  isGlobalMenu = true;
  categoriesPageElement: HTMLElement | null = null;

  private search?: Subscription;
  private scrolling?: Subscription;

  ngOnDestroy(): void {
    this.search?.unsubscribe();
    this.scrolling?.unsubscribe();
  }

  /** For a page that has just been shown. */
  init(isGlobalMenu: boolean, skipInitialAnchor: boolean, content: IonContent): void {
    this.isGlobalMenu = isGlobalMenu;
    this.defineCategoriesPageElement();
    this.scrolling?.unsubscribe();
    this.scrolling = content.ionScroll
      .pipe(
        filter(() => !!this.navbar && !this.anchorScrollPending$.value),
        tap(() => this.scrollSpy()),
        throttleTime(this.throttleTime),
      )
      .subscribe(() => this.setNavBarScrollPosition());
    if (!skipInitialAnchor) void this.handleInitialAnchorScrolling(content);
  }

  /** A page that comes after another one may stand in the document only a moment later. */
  defineCategoriesPageElement(): void {
    const known = this.categoriesPageElement && this.pageElements().length;
    this.categoriesPageElement = this.getCategoriesPageElement();
    this.search?.unsubscribe();
    if (!known) return;
    this.search = interval(500)
      .pipe(
        take(3),
        map(() => this.pageElements().length),
        takeWhile((count) => count === known, true),
      )
      .subscribe(() => (this.categoriesPageElement = this.getCategoriesPageElement()));
  }

  /** The page that the guest sees. */
  getCategoriesPageElement(): HTMLElement | null {
    return this.pageElements().findLast((page) => !page.classList.contains('ion-page-hidden')) ?? null;
  }

  /** Goes to the product or category that the guest comes from. */
  async handleInitialAnchorScrolling(content: IonContent): Promise<void> {
    const productId = deviceStorage.get(PRODUCT_TO_SCROLL);
    const categoryId: unknown = this.document.defaultView?.history.state?.categoryId;
    if (productId) {
      deviceStorage.remove(PRODUCT_TO_SCROLL);
      await this.scrollToItem(`.product${CSS.escape(productId)}`, content, true);
    } else if (categoryId) {
      await this.scrollToItem(`.category${CSS.escape(String(categoryId))}`, content, true);
    }
  }

  /** The first scroll of a page (`initial`) already counts the sections on its way. */
  async scrollToItem(selector: string, content: IonContent, initial = false): Promise<void> {
    const item = this.categoriesPageElement?.querySelector(selector);
    if (!item) return;
    this.anchorScrollPending$.next(!initial);
    await content.scrollByPoint(0, item.getBoundingClientRect().top - this.threshold - 1, this.anchorScrollSpeed);
    this.anchorScrollPending$.next(false);
  }

  scrollSpy(): void {
    const sections = this.categoriesPageElement?.querySelectorAll('.categories-wrapper .category-section') ?? [];
    const reached = [...sections].findLast(
      (section) => section.getBoundingClientRect().top <= this.threshold + this.gapBeforeAnchoring,
    );
    if (reached) this.activeSectionIndex$.next(Number(reached.id.replace(/\D/g, '')));
  }

  /** Keeps the current item at the left edge, beside the arrow. */
  setNavBarScrollPosition(): void {
    const item = this.navbar?.querySelector<HTMLElement>('.active');
    if (!item) return;
    const arrow = this.categoriesPageElement?.querySelector<HTMLElement>('app-categories-navbar .arrow');
    this.navbar!.scrollTo({ left: item.offsetLeft - (arrow?.offsetWidth ?? 0), behavior: 'smooth' });
  }

  private get navbar(): HTMLElement | null {
    return this.categoriesPageElement?.querySelector('app-categories-navbar .navbar') ?? null;
  }

  /** What the page header and the navigation bar cover. */
  private get threshold(): number {
    const header = this.document.querySelector<HTMLElement>('.c-navbar');
    return (header?.offsetHeight ?? 0) + (this.navbar?.offsetHeight ?? 0);
  }

  private pageElements(): HTMLElement[] {
    const name = this.isGlobalMenu ? 'app-custom-global-menu-layout' : 'app-custom-menu-card-grid-layout';
    return [...this.document.querySelectorAll<HTMLElement>(name)];
  }
}
