/*
 * Navigates to the start address at a fixed interval for as long as the page is in view; leaving
 * it ends the attempts.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/**
 * In milliseconds; the first attempt also comes one gap after entering, not at once.
 */
const RETRY_GAP = 10_000;

/** What a kiosk shows while it can't find its store. It keeps asking: a terminal may start before its network does. */
@Component({
  selector: 'app-kiosk-paused',
  imports: [IonContent, SvgIconComponent, TranslatePipe],
  template: `
    <ion-content>
      <div class="empty-state" role="status">
        <span class="empty-state__icon"><svg type="sundae-32"></svg></span>
        <h1 class="h2">{{ 'Kiosk.paused_title' | translate }}</h1>
        <p>{{ 'Kiosk.paused_message' | translate }}</p>
      </div>
    </ion-content>
  `,
})
export class KioskPausedComponent {
  private readonly router = inject(Router);
  private retries?: ReturnType<typeof setInterval>;

  ionViewWillEnter(): void {
    // A timer that already runs is kept, as a second one would overwrite its id and leave it
    // impossible to clear.
    this.retries ??= setInterval(() => void this.router.navigateByUrl('/'), RETRY_GAP);
  }

  ionViewWillLeave(): void {
    clearInterval(this.retries);
    // Clearing leaves the old id in place, and with it the next entry would start no timer.
    this.retries = undefined;
  }
}
