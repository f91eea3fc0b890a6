import { Directive, type OnDestroy, type OnInit, inject } from '@angular/core';
import { Subscription } from 'rxjs';
import type { Menu } from '../../core/models/menu/menu';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';

/** Holds the chain-wide menu for a page that lists its addresses. */
@Directive()
export abstract class SitemapBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  private readonly subscriptions = new Subscription();

  globalMenu: Menu | null = null;

  ngOnInit(): void {
    this.subscriptions.add(this.appStateSelectors.globalMenu.subscribe((menu) => (this.globalMenu = menu ?? null)));
    void this.getGlobalMenu();
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  async getGlobalMenu(): Promise<void> {
    await this.appStateActions.getGlobalMenu().catch(() => {
      // reported where it failed; a menu that is there already serves as well
    });
    if (!this.appStateSelectors.snapshot.globalMenu) throw new Error('Menu is not found');
  }
}
