/*
 * Shows a guest's loyalty history by month. Reading, grouping and clearing happen in the base
 * class; this class adds what the template needs to tell an empty history from a filled one and to
 * word the value of an event.
 */
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { LoyaltyHistoryEvent } from '../../core/models/loyalty/loyalty-history-event';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { LoyaltyHistoryPageBase } from './loyalty-history-page-base';

@Component({
  selector: 'app-custom-reward-history',
  imports: [
    BusyDirective,
    CustomFooterComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    ShowFooterDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-reward-history-component.html',
  styleUrl: './custom-reward-history-component.scss',
})
export class CustomRewardHistoryComponent extends LoyaltyHistoryPageBase {
  hasEntryItems(): boolean {
    // Looks into the months because the base class keeps a month even when its filter lets none of
    // the events through.
    return this.history.some(({ items }) => items.length);
  }

  /** The points of an event; what it was about where it took none. */
  protected value({ event_value, event_value_points, description }: LoyaltyHistoryEvent): string | undefined {
    // Without points, an event with some other value shows its description, and one with no value
    // at all shows nothing. Zero points count as none here too.
    if (!event_value_points) return event_value ? description : undefined;
    return event_value_points === '+Item' ? undefined : String(event_value_points);
  }
}
