import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { LocationInfoBase } from './location-info-base';
import { type HoursSection, type OfferedHours, offeredHours } from './offered-hours';

/** One section at a time folds open. */
@Component({
  selector: 'app-custom-basic-location-hours-accordion',
  imports: [SvgIconComponent, TranslatePipe],
  templateUrl: './custom-basic-location-hours-accordion-component.html',
  styleUrl: './custom-basic-location-hours-accordion-component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomBasicLocationHoursAccordionComponent extends LocationInfoBase {
  override startingTab: HoursSection = 'deliveryHours';
  /** The guest's own weekday, from 0 for Sunday. */
  readonly today = new Date().getDay();

  protected get sections(): OfferedHours[] {
    return offeredHours(this.location);
  }

  shortDay(day: string): string {
    return day.slice(0, day === 'Thursday' ? 4 : 3);
  }

  /** Times of the clock are longer than "24 hours" and need a smaller place. */
  isHoursTextExcluded(label: string): boolean {
    return !!label && !/hours/i.test(label);
  }
}
