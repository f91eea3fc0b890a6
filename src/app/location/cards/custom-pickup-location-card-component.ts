import { Component } from '@angular/core';
import { PhonePipe } from '../../core/util/forms/phone-pipe';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { LocationCardBase } from './location-card-base';

/** Where an order is picked up, with the ways to get there or to call. */
@Component({
  selector: 'app-custom-pickup-location-card',
  imports: [PhonePipe, SvgIconComponent],
  template: `
    @if (location; as store) {
      <address>
        {{ store.streetaddress }}<br />
        {{ townText(store) }}
      </address>
      <a class="link" target="_blank" rel="noopener noreferrer" [href]="store.directionsURL">
        <svg type="direction"></svg>Get Directions
      </a>
      <a class="link" [href]="'tel:' + store.telephone">
        <svg type="phone"></svg>
        <span
          >Contact the Store<span class="number">{{ store.telephone | phone }}</span></span
        >
      </a>
    }
  `,
  styleUrl: './custom-pickup-location-card-component.scss',
})
export class CustomPickupLocationCardComponent extends LocationCardBase {}
