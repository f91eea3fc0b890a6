/*
 * Turns a click on its element into analytics events: each entry becomes a `GenericTrackingEvent`,
 * unless it is one already, and goes to the event state.
 */
import { Directive, Input, inject } from '@angular/core';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import { EventStateActions } from '../../core/state/event-state-actions';

type TrackingEvents = Partial<GenericTrackingEvent> | (Partial<GenericTrackingEvent> | null | undefined)[];

/** Reports a click to analytics: `<a [ga4Event]="{ event_name: 'catering_order_entry', params: { … } }">`. */
@Directive({ selector: '[ga4Event]', host: { '(click)': 'report()' } })
export class Ga4EventDirective {
  @Input() ga4Event?: TrackingEvents | null;
  /** Takes the place of `ga4Event`. */
  @Input() eventData?: TrackingEvents | null;

  private readonly eventStateActions = inject(EventStateActions);

  protected report(): void {
    // A single event and a list both come out as a flat list, whose empty entries are skipped. An
    // empty list in `eventData` still displaces `ga4Event`, so nothing is reported then.
    for (const event of [this.eventData ?? this.ga4Event].flat()) {
      if (!event) continue;
      const record = event instanceof GenericTrackingEvent ? event : new GenericTrackingEvent(event);
      this.eventStateActions.genericEvent(record);
    }
  }
}
