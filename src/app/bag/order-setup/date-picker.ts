import { Component, Injectable, Input, inject } from '@angular/core';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { PopoverController } from '@ionic/angular/popover-controller';

const ID = 'datePicker';

/** A calendar to pick a day from; days are written "YYYY-MM-DD". */
@Component({
  selector: 'app-date-picker',
  imports: [IonDatetime],
  template: '<ion-datetime presentation="date" [value]="value" [min]="min" [max]="max" (ionChange)="pick($event)" />',
})
export class DatePickerComponent {
  @Input() value?: string;
  @Input() min?: string;
  @Input() max?: string;
  private readonly popoverController = inject(PopoverController);

  pick(event: Event): void {
    const { value } = (event as CustomEvent<{ value?: string }>).detail;
    void this.popoverController.dismiss(value, 'done', ID).catch(() => false); // it closes already
  }
}

@Injectable({ providedIn: 'root' })
export class DatePicker {
  private readonly popoverController = inject(PopoverController);

  /** Opens at the field that was pressed. Nothing when the guest picks no day. */
  async choose(event: Event, days: Pick<DatePickerComponent, 'value' | 'min' | 'max'>): Promise<string | undefined> {
    const popover = await this.popoverController.create({
      component: DatePickerComponent,
      componentProps: days,
      event,
      id: ID,
      htmlAttributes: { 'aria-label': 'Select a day' },
    });
    await popover.present();
    return (await popover.onWillDismiss<string>()).data;
  }
}
