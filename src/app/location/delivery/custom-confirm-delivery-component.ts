/*
 * Asks the guest how to go on when delivery is unavailable or when the store has a minimum for it,
 * and `isDeliveryError` chooses between the two texts. In the first case the main button leads to
 * the delivery finder, in the second it closes the dialog with true. Pickup is offered in both.
 * The buttons that lead elsewhere share `leaveFor`, which navigates first and then closes with the
 * given result.
 */
import { Component, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { ConfirmDeliveryBase } from './confirm-delivery-base';

@Component({
  selector: 'app-custom-confirm-delivery',
  imports: [DialogHeadComponent, TranslatePipe],
  template: `
    <app-dialog-head
      headingId="confirm-delivery-title"
      [heading]="
        (isDeliveryError ? 'Common.Labels.delivery_unavailable' : 'Common.Labels.confirm_large_order') | translate
      "
      (closed)="dismissModal(false)"
    />
    <div class="dialog-body">
      <p class="p1">
        @if (isDeliveryError) {
          {{ 'Order.skip_the_line' | translate }}
        } @else {
          {{ 'Order.min_delivery_info' | translate: { min: selectedLocation?.minimumdeliveryorder } }}
        }
      </p>
      <button
        type="button"
        class="btn--primary"
        id="mode-selection-button"
        (click)="isDeliveryError ? goToLocationSearch() : dismissModal(true)"
      >
        {{ (isDeliveryError ? 'Common.Labels.change_address' : 'Common.Labels.Continue') | translate }}
      </button>
      <button type="button" class="btn--secondary" (click)="goToPickup()">
        {{ 'Common.Labels.switch_to_pickup' | translate }}
      </button>
    </div>
  `,
  host: { class: 'dialog' },
})
export class CustomConfirmDeliveryComponent extends ConfirmDeliveryBase {
  private readonly router = inject(Router);

  /** A finder that stands at the pickup's address already sees no navigation, and is told this way. */
  @Input() pickupChosen?: () => void;

  /** To the finder, where the guest gives another address. */
  async goToLocationSearch(): Promise<void> {
    await this.leaveFor('/order/actions/delivery', true);
  }

  /** To the finder, where the guest chooses a restaurant. */
  protected async goToPickup(): Promise<void> {
    // Runs before the navigation, so a finder already at that address can switch while the dialog
    // is still open; without a callback the step is skipped.
    this.pickupChosen?.();
    await this.leaveFor('/order/actions/pickup', false);
  }

  private async leaveFor(address: string, result: boolean): Promise<void> {
    // A rejected navigation becomes false here; otherwise the error would skip `dismissModal` and
    // leave the dialog open.
    await this.router.navigateByUrl(address).catch(() => false); // the dialog closes all the same
    await this.dismissModal(result);
  }
}
