import { Injectable, type Type, inject } from '@angular/core';
import { ModalOptions } from '../../core/models/screens/modal-options';
import { LoggerService } from '../../core/util/logger-service';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import type { ModeSelectionBase, OrderSetupStep } from './mode-selection-base';
import { ModeSelectionComponent } from './mode-selection-component';
import { ORDER_SETUP_ID } from './order-setup-id';

/** What a page tells the dialog; see `ModeSelectionBase` and the brand's dialog. */
export type OrderSetupInputs = Partial<
  Pick<ModeSelectionBase, 'currentMode' | 'beginOrderFlow' | 'errMessage'> & Record<string, unknown>
>;

/** Opens the order-setup dialog for every page that needs it. */
@Injectable({ providedIn: 'root' })
export class SharedComponentService {
  private readonly dialogOpener = inject(DialogOpener);
  private readonly loggerService = inject(LoggerService).for('SharedComponentService');

  /** What the guest has settled; rejects with null when they close the dialog instead. */
  async showTimeModeSelection(
    mode?: OrderSetupStep | null,
    beginOrderFlow = false,
    errMessage?: string,
    component: Type<ModeSelectionBase> = ModeSelectionComponent,
    options = new ModalOptions(),
  ): Promise<unknown> {
    try {
      return await this.showOrderSetup({ currentMode: mode || 'time', beginOrderFlow, errMessage }, component, options);
    } catch (failure) {
      if (failure !== null) this.loggerService.error('ok there is an err down here ', failure);
      throw failure;
    }
  }

  /** The same with all that a page may want to tell the dialog. */
  async showOrderSetup(
    inputs: OrderSetupInputs,
    component: Type<ModeSelectionBase>,
    options = new ModalOptions(),
  ): Promise<unknown> {
    const { data } = await this.dialogOpener.open(
      {
        component,
        id: ORDER_SETUP_ID,
        cssClass: 'time-modal',
        canDismiss: true,
        componentProps: inputs,
        htmlAttributes: { 'aria-label': 'Confirm Pickup Type' },
      },
      options,
    );
    return data || Promise.reject(null);
  }
}
