import { ChangeDetectorRef, Directive, type OnDestroy, inject } from '@angular/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { Subscription, timer } from 'rxjs';
import type { Category } from '../core/models/category';
import type { Menu } from '../core/models/menu';
import type { Product } from '../core/models/product';
import type { Restaurant } from '../core/models/restaurant';
import { SeoService } from '../core/services/seo-service';
import { settingsStore } from '../core/settings/settings-store';
import { AppStateActions } from '../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../core/state/app-state-selectors';
import { EventStateActions } from '../core/state/event-state-actions';
import { failureMessage } from '../core/util/failures';
import { LoggerService } from '../core/util/logger-service';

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
  protected readonly environment = settingsStore;
  protected readonly subscriptions = new Subscription();

  isGlobalMenu = false;
  selectedLocation: Restaurant | null = null;
  /** All that is sold. */
  selectedMenu: Menu | null = null;
  routeParams: Params = {};
  /** The page has been in view. */
  entered = false;

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /** Opens what the guest had chosen before they chose the store. */
  ionViewWillEnter(): void {
    if (this.entered) this.addSeoData(); // a guest who comes back would find the title of the page they left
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

  /** Loads what the address names; tells the guest when that fails. */
  abstract loadMenu(): Promise<void>;

  abstract addSeoData(): void;

  getRouterLink(category?: Category | null, product?: Product | null): string[] {
    const menu = this.isGlobalMenu ? ['/menu'] : ['/location', this.selectedLocation?.slug ?? '', 'menu'];
    return [...menu, category?.slug, category && product?.slug].filter((part) => part != null);
  }

  /** Runs the step after a while, unless the page is gone by then. */
  protected later(milliseconds: number, step: () => void): void {
    this.subscriptions.add(timer(milliseconds).subscribe(step));
  }

  /** The alert leads on, whatever the guest answers: a page without a menu has nothing to press. */
  protected async offerWayOn(problem: unknown): Promise<void> {
    const again = await this.appStateActions.ask({
      title: this.translate.instant('Error.something_wrong'),
      description: failureMessage(problem),
      button: 'Try Again',
      closeButton: this.translate.instant('Common.Labels.choose_a_location'),
    });
    if (again) await this.loadMenu();
    else await this.router.navigateByUrl('/order/finder');
  }

  /** Other pages may have come over this one while it was waiting. */
  protected isAtItsAddress(): boolean {
    return this.router.url.startsWith(this.isGlobalMenu ? '/menu' : `/location/${this.routeParams['slug']}/menu`);
  }
}
