import { Injectable, type Type, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { ModalOptions } from '../../core/models/modal-options';
import type { Order } from '../../core/models/order';
import { GlobalService } from '../../core/services/global-service';
import { settingsStore } from '../../core/settings/settings-store';
import { OrderDetailsComponent } from './order-details-component';

const DAY = 86_400_000;

/** Which past orders a guest still sees, and their details in a dialog. */
@Injectable({ providedIn: 'root' })
export class RecentService {
  private readonly globalService = inject(GlobalService);
  private readonly modalController = inject(ModalController);

  /** The orders that are not too old to be shown. */
  checkOldestSupportedDay<T extends Order[] | null | undefined>(orders: T): T {
    const oldest = this.globalService.getNow().valueOf() - (settingsStore.recentOrdersDays || 90) * DAY;
    return (orders && orders.filter(({ timeplaced }) => !!timeplaced && timeplaced.valueOf() > oldest)) as T;
  }

  /** Resolves when the dialog begins to close. The brand's page has to be given: the default one draws nothing. */
  async openOrderDetailsModal(
    id: string,
    component: Type<unknown> = OrderDetailsComponent,
    options?: ModalOptions | null,
  ): Promise<void> {
    const isNarrow = window.innerWidth < (settingsStore.modalMobileBreakpoint ?? 1024);
    const modal = await this.modalController.create({
      component,
      cssClass: 'order-details',
      componentProps: { isModalView: true, id },
      ...options?.default,
      ...(isNarrow && options?.mobile),
    });
    await modal.present();
    await modal.onWillDismiss();
    await this.modalController.dismiss().catch(() => false); // none is left
  }
}
