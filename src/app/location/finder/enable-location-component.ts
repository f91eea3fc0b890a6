import { Component, Input } from '@angular/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import type { CustomFinderPageBase } from './custom-finder-page-base';

/** In place of the stores nearby, while a finder may not read the guest's position. */
@Component({
  selector: 'app-enable-location',
  imports: [SvgIconComponent],
  template: `
    <span class="empty-state__icon"><svg [type]="icon"></svg></span>
    <h2 class="h3">WHERE ARE NEARBY TARVO'S?</h2>
    <p>Enabling location services allows you to find your nearest Tarvo's faster.</p>
    <button
      type="button"
      class="btn--primary"
      [attr.aria-disabled]="isWaiting || null"
      (click)="finder.useMyLocationLocal()"
    >
      @if (isWaiting) {
        <span class="spinner" aria-hidden="true"></span>
      }
      Enable Your Location
    </button>
    @if (finder.useMyLocationErrorMessage) {
      <p role="alert">{{ finder.useMyLocationErrorMessage }}</p>
    }
  `,
  host: { class: 'empty-state' },
})
export class EnableLocationComponent {
  @Input({ required: true }) finder!: CustomFinderPageBase;
  @Input({ required: true }) icon!: string;
  /** The button shows that the position has been asked for. */
  @Input() isWaiting = false;
}
