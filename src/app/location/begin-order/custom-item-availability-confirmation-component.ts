/*
 * Lists the unavailable lines of an order with their choices and asks whether to go on without
 * them. The buttons pass the guest's answer to submitDecision, while closing the head dismisses
 * with false.
 */
import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { BasketChoice } from '../../core/models/basket/basket-choice';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { ItemAvailabilityConfirmationBase, withoutStar } from './item-availability-confirmation-base';

/** The brand's question, with the choices of each line. */
@Component({
  selector: 'app-custom-item-availability-confirmation',
  imports: [DialogHeadComponent, TranslatePipe],
  template: `
    <app-dialog-head headingId="order-update-title" heading="Order Update" (closed)="dismissModal(false)" />
    <div class="dialog-body">
      <p class="p1">{{ 'Alert_Action.unavailable_lines.description' | translate }}</p>
      <ul>
        @for (line of invalids; track line.id ?? $index) {
          <li>
            <strong>{{ displayUnavailableItemNames(line.name) }}</strong>
            @if (displayUnavailableSubOptions(line.displayChoices); as choices) {
              <span class="muted">{{ choices }}</span>
            }
          </li>
        }
      </ul>
      <button type="button" class="btn--primary" (click)="submitDecision(true)">
        {{ 'Alert_Action.unavailable_lines.go_on' | translate }}
      </button>
      <button type="button" class="btn--secondary" (click)="submitDecision(false)">
        {{ 'Alert_Action.new_bag.keep' | translate }}
      </button>
    </div>
  `,
  styleUrl: './unavailable-lines.scss',
  host: { class: 'dialog' },
})
export class CustomItemAvailabilityConfirmationComponent extends ItemAvailabilityConfirmationBase {
  /**
   * The template reaches only members of the class, so the imported function needs this wrapper.
   */
  displayUnavailableItemNames(name?: string | null): string {
    return withoutStar(name);
  }

  /** "Cheese, Cheese, Onion" */
  displayUnavailableSubOptions(choices?: BasketChoice[] | null): string {
    // A choice without a name gives an empty text, which the filter drops before it could leave a
    // stray comma. With nothing left the result is empty, and the template leaves out the whole
    // span.
    return (choices ?? [])
      .map((choice) => this.returnTheSameThingAFewTimes(choice))
      .filter(Boolean)
      .join(', ');
  }

  /**
   * Repeats the name once per unit: "Cheese" with quantity 2 gives "Cheese, Cheese". A missing
   * quantity or 0 still names it once, since the choice belongs to the line.
   */
  returnTheSameThingAFewTimes({ name, quantity }: BasketChoice): string {
    return name
      ? Array(Math.max(quantity ?? 1, 1))
          .fill(name)
          .join(', ')
      : '';
  }
}
