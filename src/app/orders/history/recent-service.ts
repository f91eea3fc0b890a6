import { Injectable, type Type, inject } from '@angular/core';
import type { ModalOptions } from '../../core/models/screens/modal-options';
import type { Order } from '../../core/models/orders/order';
import { GlobalService } from '../../core/services/global-service';
import { settingsStore } from '../../core/settings/settings-store';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { OrderDetailsComponent } from './order-details-component';

const DAY = 86_400_000;

/** Which past orders a guest still sees, and their details in a dialog. */
@Injectable({ providedIn: 'root' })
export class RecentService {
  private readonly globalService = inject(GlobalService);
  private readonly dialogOpener = inject(DialogOpener);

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
    await this.dialogOpener.open(
      {
        component,
        cssClass: 'order-details',
        componentProps: { isModalView: true, id },
      },
      options,
    );
  }
}
