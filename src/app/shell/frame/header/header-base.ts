import { Directive, type OnDestroy, type OnInit, inject } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { Subscription } from 'rxjs';
import type { Basket } from '../../../core/models/basket/basket';
import type { User } from '../../../core/models/guests/user';
import { environment } from '../../../core/settings/environment';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import { openingQuery } from '../../../core/util/addresses/web-address';

/** What every site header does: it knows guest and bag, and closes its drawer whenever the guest moves on. */
@Directive()
export abstract class HeaderBase implements OnInit, OnDestroy {
  protected readonly router = inject(Router);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly subscriptions = new Subscription();
  readonly environment = environment;

  authentication: User | null = null;
  basket: Basket | null = null;
  mobileMenuOpen = false;
  /** Any text hides the header for the whole visit: partners show the site inside pages of their own. */
  noHeader: string | null = null;
  private rewardsLoaded = false;

  ngOnInit(): void {
    this.subscriptions.add(
      this.router.events.subscribe((event) => {
        if (event instanceof NavigationStart) this.closeMobileMenu(); // pages fetched ahead report here, too
      }),
    );
    this.noHeader = openingQuery().get('noHeader');
    this.subscriptions.add(
      this.appStateSelectors.authentication.subscribe((user) => {
        this.authentication = user ?? null;
        void this.loadRewards(this.authentication);
      }),
    );
    this.subscriptions.add(this.appStateSelectors.basket.subscribe((basket) => (this.basket = basket ?? null)));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  toggleMobileMenu(): void {
    this.mobileMenuOpen = !this.mobileMenuOpen;
  }

  /** On the web the focus leaves the closing drawer. Without an open one it stays: pages move it on navigation, too. */
  closeMobileMenu(): void {
    if (!this.mobileMenuOpen) return;
    this.mobileMenuOpen = false;
    if (!this.environment.isMobileApp) (document.activeElement as HTMLElement | null)?.blur();
  }

  /** What points can buy, once a sign-in; after a failure the next news of the guest tries again. */
  private async loadRewards(user: User | null): Promise<void> {
    if (!this.environment.punchh) return;
    if (!user) this.rewardsLoaded = false;
    if (!user || this.rewardsLoaded) return;
    try {
      await this.appStateActions.getPurchasableRewards();
      this.rewardsLoaded = this.authentication === user; // else it was another sign-in's answer
    } catch {
      // The client has reported it, and no guest waits for it here.
    }
  }
}
