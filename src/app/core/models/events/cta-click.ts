import { GenericTrackingEvent } from './generic-tracking-event';

/** What analytics hears when a guest presses the button or link of this label. */
export function ctaClick(label: string): GenericTrackingEvent {
  return new GenericTrackingEvent({ event: 'cta_click', params: { link_text: label } });
}
