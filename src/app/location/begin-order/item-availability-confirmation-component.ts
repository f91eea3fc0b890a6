import { Component } from '@angular/core';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { ItemAvailabilityConfirmationBase } from './item-availability-confirmation-base';

/** The question in its plain form, for callers without one of their own. */
@Component({
  selector: 'app-item-availability-confirmation',
  imports: [DialogHeadComponent],
  template: `
    <app-dialog-head
      headingId="item-availability-title"
      heading="Some Item(s) Are Unavailable"
      closeLabel="Close"
      (closed)="dismissModal()"
    />
    <div class="dialog-body">
      <p class="p1">The following item(s) are unavailable at this location for the time you selected</p>
      @for (name of unavailablesToDisplay; track $index) {
        <h3 class="h4">• {{ name }}</h3>
      }
      <p class="p1">Are you sure you want to make this change?</p>
      <button type="button" class="btn--primary" (click)="submitDecision(true)">Yes</button>
      <button type="button" class="btn--secondary" (click)="submitDecision(false)">No</button>
    </div>
  `,
  host: { class: 'dialog' },
})
export class ItemAvailabilityConfirmationComponent extends ItemAvailabilityConfirmationBase {}
