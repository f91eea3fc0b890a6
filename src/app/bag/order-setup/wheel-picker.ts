/*
 * Lets the guest pick one option from a wheel in a sheet at the bottom and hands the choice back
 * as a promise. `choose` finds the present option's position and opens the dialog with it; turning
 * the wheel only moves `index`, and the result is built when the guest confirms. Closing passes
 * that result through the modal controller to the waiting `choose`.
 */
import { Component, Injectable, Input, inject } from '@angular/core';
import { IonPicker } from '@ionic/angular/ion-picker';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { ModalController } from '@ionic/angular/modal-controller';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import type { PickerResult } from './time-selection-base';

type Option = PickerResult['selections'];

/**
 * Opening and dismissing must use the same id, so that `close` ends this dialog and not another
 * one on top.
 */
const ID = 'wheelPicker';

/** One wheel to turn, as phones know it. */
@Component({
  selector: 'app-wheel-picker',
  imports: [IonPicker, IonPickerColumn, IonPickerColumnOption],
  template: `
    <div class="bar">
      <button type="button" class="btn--text-link" (click)="close()">Cancel</button>
      <button type="button" class="btn--text-link" (click)="close({ selections: options[index] })">Done</button>
    </div>
    <ion-picker>
      <ion-picker-column [value]="index" (ionChange)="index = +$event.detail.value!">
        @for (option of options; track $index) {
          <ion-picker-column-option [value]="$index">{{ option.text }}</ion-picker-column-option>
        }
      </ion-picker-column>
    </ion-picker>
  `,
  styles: `
    :host {
      display: block;
      padding: 8px 0 calc(16px + env(safe-area-inset-bottom));
      background: var(--color-white);
    }

    .bar {
      display: flex;
      justify-content: space-between;
      padding: 0 24px;
    }

    ion-picker {
      --fade-background-rgb: 255, 255, 255;
    }

    ion-picker-column-option {
      color: var(--color-off-black);
    }
  `,
})
export class WheelPickerComponent {
  @Input() options: Option[] = [];
  /**
   * First the position to start from, then the one the wheel has reached. The template turns the
   * column's value into a number, as `options` is read with it.
   */
  @Input() index = 0;
  private readonly modalController = inject(ModalController);

  close(result?: PickerResult): void {
    // Without a result the role is `cancel` and the data stays undefined, which is what `choose`
    // then returns.
    void this.modalController.dismiss(result, result ? 'done' : 'cancel', ID).catch(() => false); // it closes already
  }
}

@Injectable({ providedIn: 'root' })
export class WheelPicker {
  private readonly dialogOpener = inject(DialogOpener);

  /** Nothing when the guest leaves the wheel as it was. */
  async choose(options: Option[], present?: Option['value'] | null): Promise<PickerResult | undefined> {
    // `findIndex` gives -1 for a missing or unknown value, and the wheel then starts at the first
    // option. Values are compared with `===`, so an object must be the same instance.
    const index = Math.max(
      options.findIndex(({ value }) => value === present),
      0,
    );
    const { data } = await this.dialogOpener.open<PickerResult>({
      component: WheelPickerComponent,
      componentProps: { options, index },
      id: ID,
      cssClass: 'sheet',
      htmlAttributes: { 'aria-label': 'Select a time' },
    });
    return data;
  }
}
