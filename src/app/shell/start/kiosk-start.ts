import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, map, pairwise, startWith } from 'rxjs';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { AvailabilityService } from '../../product/availability/availability-service';
import { KioskResetService } from '../services/kiosk/kiosk-reset-service';

/** What only a kiosk does from its start on. */
@Injectable({ providedIn: 'root' })
export class KioskStart {
  /** From the first page on, it notices when a guest has walked away. */
  private readonly availabilityService = inject(AvailabilityService);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly kioskResetService = inject(KioskResetService);
  private readonly router = inject(Router);

  start(): void {
    // A session has outlived a power cut: its five minutes run without a touch.
    if (this.appStateSelectors.snapshot.authentication) this.availabilityService.setLastActiveMoment();
    this.watchForFinishedOrders();
    document.addEventListener('click', stayInApp, true);
  }

  private watchForFinishedOrders(): void {
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        map((event) => event.urlAfterRedirects),
        startWith('', this.router.url),
        pairwise(),
      )
      .subscribe(([before, now]) => {
        // From elsewhere and with the name of an order, a guest only looks at an earlier one.
        const isNew = before.startsWith('/order/checkout') || !now.includes('selectedorder');
        if (now.startsWith('/order/confirmation') && isNew) this.kioskResetService.orderFinished();
      });
  }
}

/** The app's own ways out aren't drawn on a kiosk, but managed content may bring any link. */
function stayInApp(event: Event): void {
  const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
  if (link && (link.origin !== location.origin || link.target === '_blank')) event.preventDefault();
}
