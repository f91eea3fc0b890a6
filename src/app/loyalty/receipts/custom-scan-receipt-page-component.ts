/*
 * Keeps the current guest for the template and ties the screen's brightness to the time the page
 * is in view. The guest comes from a subscription that lasts from `ngOnInit` to `ngOnDestroy`. The
 * brightness instead goes up on each entry and back on each leave, because Ionic can keep a page
 * alive after it is left.
 */
import { Component, type OnDestroy, type OnInit, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { Subscription } from 'rxjs';
import type { User } from '../../core/models/guests/user';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { SeoPageBase } from '../../ui/seo-page-base';
import { QrScanBrightness } from '../scan-to-pay/code/qr-scan-brightness';
import { CustomScanReceiptComponent } from './custom-scan-receipt-component';

/** The Scan tab: the guest's code, or what guests without an account are missing. */
@Component({
  selector: 'app-custom-scan-receipt-page',
  imports: [CustomScanReceiptComponent, IonContent, RouterLink],
  templateUrl: './custom-scan-receipt-page-component.html',
  styleUrl: './custom-scan-receipt-page-component.scss',
})
export class CustomScanReceiptPageComponent extends SeoPageBase implements OnInit, OnDestroy {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly qrScanBrightness = inject(QrScanBrightness);
  private readonly subscriptions = new Subscription();

  /**
   * Null until a guest has arrived; `undefined` becomes null too, which leaves one empty value to
   * test for.
   */
  authentication: User | null = null;

  ngOnInit(): void {
    this.subscriptions.add(
      this.appStateSelectors.authentication.subscribe((guest) => (this.authentication = guest ?? null)),
    );
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.qrScanBrightness.boost();
  }

  ionViewWillLeave(): void {
    void this.qrScanBrightness.restore();
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }
}
