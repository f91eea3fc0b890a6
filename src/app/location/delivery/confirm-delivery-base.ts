import { Directive, Input, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { Restaurant } from '../../core/models/stores/restaurant';

/** Before a delivery order begins: the store's minimum to confirm, or the news that no store delivers to the address. */
@Directive()
export abstract class ConfirmDeliveryBase {
  protected readonly modalController = inject(ModalController);

  /** No store delivers to the address; else the guest is asked about the minimum of `selectedLocation`. */
  @Input() isDeliveryError = false;
  @Input() selectedLocation: Restaurant | null = null;

  /** Without a result, the question stays unanswered. */
  async dismissModal(result?: boolean): Promise<void> {
    await this.modalController.dismiss(result).catch(() => false); // it is closed already
  }
}
