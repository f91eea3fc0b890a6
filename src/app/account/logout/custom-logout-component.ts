import { Location } from '@angular/common';
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { showsOrder } from '../../core/util/addresses/order-pages';
import { UtilService } from '../../core/util/util-service';
import { BusyDirective } from '../../ui/busy/busy-directive';

/** Signs the guest out and goes back; also where a provider's own sign-out page returns to. */
@Component({
  selector: 'app-custom-logout',
  imports: [BusyDirective, IonContent],
  template: '<ion-content [appBusy]="infiniteLoader" />',
})
export class CustomLogoutComponent {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly location = inject(Location);
  private readonly router = inject(Router);

  readonly infiniteLoader = inject(UtilService).fakePromise();

  /** For each visit: the page may still stand in the navigation stack. */
  async ionViewDidEnter(): Promise<void> {
    const cameFromOrder = showsOrder(this.appStateSelectors.snapshot.redirect);
    await this.appStateActions.userLoggedOut().catch(() => undefined); // what could be cleared is, and the guest goes on
    if (history.length > 1 && !cameFromOrder) this.location.back();
    else await this.router.navigateByUrl('/', { replaceUrl: true });
  }
}
