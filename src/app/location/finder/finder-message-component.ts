import { Component, Input } from '@angular/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/** In place of a finder's results: why there are none, and what the guest can do. A button may follow the text. */
@Component({
  selector: 'app-finder-message',
  imports: [SvgIconComponent],
  template: `
    <span class="empty-state__icon"><svg [type]="icon"></svg></span>
    <h2 class="h3">{{ heading }}</h2>
    <p>{{ text }}</p>
    <ng-content />
  `,
  host: {
    id: 'locationFinderError',
    class: 'empty-state',
    '[attr.role]': "isError ? 'alert' : 'status'",
    '[attr.aria-live]': "isError ? 'assertive' : 'polite'",
  },
})
export class FinderMessageComponent {
  @Input() icon = 'map-pin-24';
  @Input({ required: true }) heading!: string;
  @Input({ required: true }) text!: string;
  @Input() isError = false;
}
