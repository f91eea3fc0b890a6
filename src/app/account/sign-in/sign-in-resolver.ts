import { Injectable, inject } from '@angular/core';
import { type ActivatedRouteSnapshot, type Resolve, Router } from '@angular/router';
import { AppStateSelectors } from '../../core/state/app-state-selectors';

/** A signed-in guest who follows a campaign's link to the sign-in page wants their rewards. */
@Injectable({ providedIn: 'root' })
export class SignInResolver implements Resolve<void> {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly router = inject(Router);

  async resolve(route: ActivatedRouteSnapshot): Promise<void> {
    if (route.queryParamMap.keys.length && this.appStateSelectors.snapshot.authentication) {
      await this.router.navigateByUrl('/my-rewards');
    }
  }
}
