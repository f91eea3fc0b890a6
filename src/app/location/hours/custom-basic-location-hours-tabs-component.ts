/*
 * Shows a store's opening hours as buttons over one week, where the pressed button names the
 * section drawn below. The base class holds that choice in currentTab, starting with pickup;
 * pressing the open section again leaves it open, because toggle is not passed. For a store
 * without online ordering the week is drawn for delivery alone, though the other buttons stay.
 * Both loops read one list, computed once per pass of change detection.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocationInfoBase } from './location-info-base';
import { type OfferedHours, offeredHours } from './offered-hours';

/** A row of buttons over the week of the chosen one. No page shows it; it can take the hours accordion's place. */
@Component({
  selector: 'app-custom-basic-location-hours-tabs',
  imports: [TranslatePipe],
  template: `
    @let all = sections;
    <div class="segment" role="group" aria-label="hours-tab">
      @for (hours of all; track hours.section) {
        @let current = hours.section === currentTab;
        <button
          type="button"
          [id]="hours.section"
          [class.active]="current"
          [attr.aria-pressed]="current"
          (click)="onHandoffChange(hours.section)"
        >
          {{ 'Order.handoff_options.' + hours.mode | translate }} Hours
        </button>
      }
    </div>
    <hr />
    @for (hours of all; track hours.section) {
      @if (hours.section === currentTab && (location.supportsonlineordering || hours.section === 'deliveryHours')) {
        <dl>
          @for (entry of hours.days; track entry.day) {
            <div>
              <dt>{{ entry.day }}:</dt>
              <dd>{{ entry.hours }}</dd>
            </div>
          }
        </dl>
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }

    .segment {
      grid-auto-flow: row;
      grid-template-columns: repeat(auto-fit, minmax(132px, 1fr));
    }

    hr {
      margin: 16px 0;
      border: 0;
      border-top: 1px solid var(--color-gray-200);
    }

    dl {
      margin: 0;
    }

    dl > div {
      display: flex;
      justify-content: space-between;
      gap: 16px;
      padding: 6px 0;
    }

    dd {
      margin: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomBasicLocationHoursTabsComponent extends LocationInfoBase {
  /** Delivery stands last here. */
  protected get sections(): OfferedHours[] {
    const all = offeredHours(this.location);
    const isDelivery = ({ section }: OfferedHours) => section === 'deliveryHours';
    // Two filters keep the order of the rest: delivery, pickup, curbside, drive-thru becomes
    // pickup, curbside, drive-thru, delivery. A new array is built, so the list from offeredHours
    // is not reordered, and an empty one stays empty.
    return [...all.filter((hours) => !isDelivery(hours)), ...all.filter(isDelivery)];
  }
}
