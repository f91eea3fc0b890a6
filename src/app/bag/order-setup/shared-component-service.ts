import { Injectable, type Type, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { ModalOptions } from '../../core/models/modal-options';
import { settingsStore } from '../../core/settings/settings-store';
import { LoggerService } from '../../core/util/logger-service';
import type { ModeSelectionBase, OrderSetupStep } from './mode-selection-base';
import { ModeSelectionComponent } from './mode-selection-component';

/** Opens the order-setup dialog for every page that needs it. */
@Injectable({ providedIn: 'root' })
export class SharedComponentService {
  private readonly modalController = inject(ModalController);
  private readonly loggerService = inject(LoggerService).for('SharedComponentService');

  /** What the guest has settled; rejects with null when they close the dialog instead. */
  async showTimeModeSelection(
    mode?: OrderSetupStep | null,
    beginOrderFlow = false,
    errMessage?: string,
    component: Type<ModeSelectionBase> = ModeSelectionComponent,
    options = new ModalOptions(),
  ): Promise<unknown> {
    const isNarrow = window.innerWidth < (settingsStore.modalMobileBreakpoint ?? 1024);
    let result: unknown;
    try {
      const modal = await this.modalController.create({
        component,
        cssClass: 'time-modal',
        canDismiss: true,
        componentProps: { errMessage, currentMode: mode || 'time', beginOrderFlow },
        ...options.default,
        ...(isNarrow && options.mobile),
      });
      await modal.present();
      result = (await modal.onWillDismiss()).data;
    } catch (failure) {
      this.loggerService.error('ok there is an err down here ', failure);
      throw failure;
    }
    return result || Promise.reject(null);
  }
}
