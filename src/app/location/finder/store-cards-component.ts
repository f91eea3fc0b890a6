/*
 * Turns a list of stores into cards and hands each card's events to the finder together with that
 * row's store. It holds no state: saved hearts, the selected store and the layout are read from
 * `finder` whenever the template is checked.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { CustomLocationCardComponent } from '../cards/custom-location-card-component';
import type { CustomFinderPageBase } from './custom-finder-page-base';

/** A finder's list of stores. What guests press on a card, the finder does. */
@Component({
  selector: 'app-store-cards',
  imports: [CustomLocationCardComponent],
  template: `
    <ul class="list">
      @for (store of stores; track store.id) {
        <li [attr.id]="finder.isGlobalMenu ? null : store.getGenericID()">
          <app-custom-location-card
            [location]="store"
            [host]="finder.environment.s3LocationImages"
            [authentication]="finder.authentication"
            [saved]="finder.setHeartForFavorite(store)"
            [layout]="finder.inModalView ? 'finder-select' : 'defaultTemplate'"
            [selectedLocationId]="finder.selectedLocationId"
            [isGlobalMenu]="finder.isGlobalMenu"
            [isCateringMenu]="finder.isCateringMenu"
            (orderCurbside)="finder.makeCurbsideAt(store)"
            (selected)="finder.selectLocation(store)"
            (orderNow)="finder.makeBasketAt(store)"
            (useThisLocation)="finder.useThisLocation(store)"
            (onSelected)="finder.onSelected(store)"
            (fireGtmEvent)="fireGtmEvent.emit()"
          />
        </li>
      }
    </ul>
  `,
  styleUrl: './card-list.scss',
})
export class StoreCardsComponent {
  /**
   * On a global menu the list items get no id, because binding null removes the attribute.
   */
  @Input({ required: true }) finder!: CustomFinderPageBase;
  /**
   * Rows are tracked by store id, so ids should be unique in the list. Null or undefined leaves an
   * empty list element.
   */
  @Input({ required: true }) stores: Restaurant[] | null | undefined;
  /**
   * Passed on without a value, so the parent can't tell which card fired.
   */
  @Output() readonly fireGtmEvent = new EventEmitter<void>();
}
