import { Component, Input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

interface Message {
  heading: string;
  text: string;
  icon?: string;
  isError?: boolean;
}

/** Those for an empty list go by the id of its tab. */
const MESSAGES = {
  nearby: { heading: "No Tarvo's Nearby", text: "Try searching another area to find a Tarvo's and place an order." },
  recents: { heading: 'No Recent Locations', text: 'Start your first search to find a store you can order from.' },
  favorites: {
    heading: 'No Favorites Yet',
    text: 'Have a favorite? Tap the heart icon on a location you like.',
    icon: 'heart-outline-24',
  },
  notLoaded: { heading: 'Error.something_wrong', text: 'The list of restaurants could not be loaded.', isError: true },
  addressWanted: { heading: 'Location.delivery_card.heading', text: 'Location.delivery_card.body' },
  addressIncomplete: {
    heading: 'Location.delivery_card_error.heading',
    text: 'Location.delivery_card_error.body',
    icon: '16-warning',
    isError: true,
  },
  addressOutOfReach: {
    heading: 'Delivery unavailable',
    text: 'Delivery is not available to this address.',
    icon: 'delivery-16',
    isError: true,
  },
} satisfies Record<string, Message>;

/** In place of a finder's results: why there are none, and what the guest can do. A button may follow the text. */
@Component({
  selector: 'app-finder-message',
  imports: [SvgIconComponent, TranslatePipe],
  template: `
    <span class="empty-state__icon"><svg [type]="icon ?? message.icon ?? 'map-pin-24'"></svg></span>
    <h2 class="h3">{{ message.heading | translate }}</h2>
    <p>{{ message.text | translate }}</p>
    <ng-content />
  `,
  host: {
    id: 'locationFinderError',
    class: 'empty-state',
    '[attr.role]': "message.isError ? 'alert' : 'status'",
    '[attr.aria-live]': "message.isError ? 'assertive' : 'polite'",
  },
})
export class FinderMessageComponent {
  @Input({ required: true }) kind!: keyof typeof MESSAGES;
  /** In place of the message's own. */
  @Input() icon?: string;

  protected get message(): Message {
    return MESSAGES[this.kind];
  }
}
