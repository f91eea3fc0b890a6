import { Component, Input, type OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { deviceStorage } from '../../core/util/browser-storage';
import { settingsStore } from '../../core/settings/settings-store';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { CONFIRMATION_HANDOFF, SELECTED_HANDOFF } from './handoff-choice';
import { HandoffSelectionBase } from './handoff-selection-base';

/** Carry-out, drive-thru or dine-in. Curbside is chosen elsewhere, with the store. */
@Component({
  selector: 'app-custom-handoff-selection',
  imports: [SvgIconComponent, TranslatePipe],
  template: `
    @for (mode of shownModes; track mode) {
      <label>
        <input
          class="sr-only"
          type="radio"
          name="handoffMode"
          [id]="'handoff-' + mode"
          [value]="mode"
          [checked]="mode === selectedHandoff"
          [attr.aria-describedby]="isDescribed(mode) ? mode + '-description' : null"
          (change)="selectHandoffOption(mode)"
        />
        <span class="card">
          <b>{{ 'Order.handoff_options.' + mode | translate }}</b>
          @if (isDescribed(mode)) {
            <span class="p3" [id]="mode + '-description'">
              @if (mode === 'pickup') {
                Grab &amp; go from our self-serve rack and Tarvo's fridge.
              } @else {
                Take a seat and we will call your name to let you know when your order is ready.
                <span class="need"><svg type="map-pin-16"></svg>Location Sharing required</span>
                <span class="need"><svg type="notification-16"></svg>Notifications Required</span>
                <span class="need"><svg type="time-16"></svg>Same-day pickup required</span>
              }
            </span>
          }
        </span>
      </label>
    }
  `,
  styleUrl: './custom-handoff-selection-component.scss',
  host: { '[class.compact]': 'confirmDetails' },
})
export class CustomHandoffSelectionComponent extends HandoffSelectionBase implements OnInit {
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly router = inject(Router);
  readonly isDesktop = inject(Platform).width() >= 1024;

  /** The guest sees the list. Unseen, it only carries the basket's way. */
  @Input() isShown = true;

  override ngOnInit(): void {
    super.ngOnInit();
    if (!this.router.url.includes('confirmation')) return;
    // The confirmation page shows the order that its address names, else the one placed last; an open bag is another order.
    const selected: string | undefined = this.router.routerState.snapshot.root.queryParams['selectedorder'];
    const orderId = selected ?? this.appStateSelectors.snapshot.lastSessionOrder?.orderResponse?.id;
    if (!orderId) return;
    void this.getPriorOrderResponse(orderId);
    this.presetHandoffMode();
  }

  /** An order being changed keeps its way; else the guest finds the one they have chosen and not yet applied, or the basket's. */
  override presetHandoffMode(): void {
    if (this.router.url.includes('confirmation')) return this.choose(deviceStorage.get(CONFIRMATION_HANDOFF));
    const chosen = deviceStorage.get(SELECTED_HANDOFF);
    if (chosen && this.isShown && this.shownModes.includes(chosen)) this.choose(chosen);
    else super.presetHandoffMode();
  }

  override selectHandoffOption(mode: string): void {
    deviceStorage.set(SELECTED_HANDOFF, mode);
    super.selectHandoffOption(mode);
  }

  /** Lists the ways of the store where the order was placed. */
  async getPriorOrderResponse(orderId: string): Promise<void> {
    try {
      const { authentication } = this.appStateSelectors.snapshot;
      const order = await this.oloOrderingService.order(orderId, authentication);
      if (order.vendorid) this.listModesOf((await this.quorvaLocationService.location(order.vendorid)) ?? null);
    } catch {
      // logged with the request; the list stays empty
    }
  }

  /** Dine-in orders follow the guest's phone, so neither a desk nor a kiosk offers them. */
  protected get shownModes(): string[] {
    const staysPut = this.isDesktop || settingsStore.isKiosk;
    return this.supportedHandoffModes.filter((mode) => mode !== 'curbside' && !(staysPut && mode === 'dinein'));
  }

  protected isDescribed(mode: string): boolean {
    return !this.isCateringMenu && !this.confirmDetails && (mode === 'pickup' || mode === 'dinein');
  }
}
