/*
 * Draws one card for each address and leaves all decisions to the finder it is given. The cards
 * read the marked address and the kind of menu from that finder, and their events call back into
 * it: confirming a card geocodes its address, changing the active one selects it.
 */
import { Component, Input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Address } from '../../core/models/places/address';
import { CustomDeliveryAddressCardComponent } from '../cards/custom-delivery-address-card-component';
import type { CustomFinderPageBase } from './custom-finder-page-base';

/** A finder's list of the guest's addresses, to have an order delivered to one of them. */
@Component({
  selector: 'app-address-cards',
  imports: [CustomDeliveryAddressCardComponent, TranslatePipe],
  template: `
    <ul class="list">
      @for (address of addresses; track $index) {
        <li>
          <app-custom-delivery-address-card
            [selectButtonText]="'Common.Labels.Select' | translate"
            [address]="address"
            [active]="address === finder.addressToDeliverTo"
            [isGlobalMenu]="finder.isGlobalMenu"
            [isCateringMenu]="finder.isCateringMenu"
            (activeAddressConfirmed)="finder.geocodeDeliveryAddress(address)"
            (activeAddressChange)="finder.setSelectedSavedAddress(address)"
          />
        </li>
      }
    </ul>
  `,
  styleUrl: './card-list.scss',
})
export class AddressCardsComponent {
  @Input({ required: true }) finder!: CustomFinderPageBase;
  /**
   * The active card is found by identity, so these must be the very objects the finder holds; an
   * equal copy wouldn't be marked.
   */
  @Input({ required: true }) addresses!: Address[];
}
