/*
 * Lists the notices that the base class loads for the selected store, with a link to the nutrition
 * page under each one. The base fills the list after init and swaps icons into its texts, so
 * nothing shows until a list has arrived. A click on a link reports the product, its category and
 * the menu as a tracking event, while the browser opens the page.
 */
import { Component, Input, inject } from '@angular/core';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { CmsDataDirective } from '../../ui/directives/cms-data-directive';
import { DisclaimersBase } from './disclaimers-base';

/** The notes below a product, each with a way to the brand's table of nutrients and allergens. */
@Component({
  selector: 'app-custom-nutritional-info',
  imports: [CmsDataDirective],
  template: `
    @for (notice of disclaimer?.disclaimers; track $index) {
      <div>
        <p [cmsData]="notice.disclaimer"></p>
        <a
          class="link not-on-kiosk"
          target="_blank"
          rel="noopener noreferrer"
          [href]="link"
          [attr.aria-label]="label"
          (click)="fireGtm()"
          >Click here</a
        >
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 14px;
      color: var(--color-gray-600);
      font-size: var(--text-p3);
    }

    :host ::ng-deep .disclaimer-icon {
      display: inline-block;
      width: 18px;
      height: 18px;
      vertical-align: text-bottom;
    }
  `,
})
export class CustomNutritionalInfoComponent extends DisclaimersBase {
  private readonly eventStateActions = inject(EventStateActions);

  /** Names of the product's category and of the product itself. */
  @Input() category?: string | null;
  @Input() categoryProduct?: string | null;
  /** None in the chain-wide menu. */
  @Input() selectedLocation?: Restaurant | null;

  /**
   * The leading slash drops any path of the configured address: a base ending in /menu still leads
   * to /nutrition-and-allergens at the root.
   */
  readonly link = new URL(
    '/nutrition-and-allergens?filter=allergen',
    settingsStore.URLs?.nutritionAndAllergens ?? location.origin,
  ).href;
  /**
   * Reads the link, so it has to stay declared below it.
   */
  readonly label = `Click here, nutrition and allergen information on ${new URL(this.link).hostname}, opens in a new tab`;

  /**
   * Leaves the default action of the click alone, so the page still opens. The store given here
   * affects only the event, not which notices show.
   */
  fireGtm(): void {
    const { categoryProduct, category, selectedLocation: store } = this;
    const params = {
      item_name: categoryProduct,
      category_name: category,
      menu_location: store?.name ?? 'Global Menu',
    };
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'nutritional_info_click', params }));
  }
}
