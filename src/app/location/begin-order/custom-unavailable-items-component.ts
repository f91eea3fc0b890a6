/*
 * Shows unavailable basket lines in a dialog with one of two pairs of buttons, chosen by
 * areRemoved. Going on runs through submitDecision, which clears the closed-location flag and then
 * dismisses with true. Keeping the bag or closing the head dismisses with false and leaves that
 * flag alone. The component itself changes neither the basket nor the route; whoever opened it
 * acts on the result.
 */
import { Component, Input, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { BasketProductsBase } from '../../bag/basket-card/basket-products-base';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { AvailabilityService } from '../../product/availability/availability-service';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';

/** Shows the lines that the new store can't sell. It asks whether to go on without them, or tells that they are gone. */
@Component({
  selector: 'app-custom-unavailable-items',
  imports: [DialogHeadComponent, MenuPictureDirective, TranslatePipe],
  template: `
    <section role="dialog" aria-modal="true" aria-labelledby="unavailable-title" aria-describedby="unavailable-desc">
      <app-dialog-head
        headingId="unavailable-title"
        [heading]="'Common.Labels.item_availability' | translate"
        (closed)="dismissModal(false)"
      />
      <div class="dialog-body">
        <h3 class="h4">{{ 'Common.Labels.unavailable_items' | translate }}</h3>
        <p id="unavailable-desc" class="p1">
          {{
            (areRemoved
              ? 'Common.Labels.removed_unavailable_items_description'
              : 'Alert_Action.unavailable_lines.description'
            ) | translate
          }}
        </p>
        <ul>
          @for (line of invalids; track trackByBasketProduct($index, line)) {
            <li class="with-picture">
              <img appMenuPicture width="64" height="64" [src]="getProductImage(line)" [alt]="line.name" />
              <strong>{{ line.name }}</strong>
            </li>
          }
        </ul>
        @if (areRemoved) {
          <button type="button" class="btn--primary" (click)="goToMenu()">
            {{ 'Common.Labels.Product.add_more_items' | translate }}
          </button>
          <button type="button" class="btn--secondary" (click)="goToCart()">
            {{ 'Common.Labels.Product.continue_with_checkout' | translate }}
          </button>
        } @else {
          <button type="button" class="btn--primary" (click)="submitDecision()">
            {{ 'Alert_Action.unavailable_lines.go_on' | translate }}
          </button>
          <button type="button" class="btn--secondary" (click)="dismissModal(false)">
            {{ 'Alert_Action.new_bag.keep' | translate }}
          </button>
        }
      </div>
    </section>
  `,
  styleUrl: './unavailable-lines.scss',
  host: { class: 'dialog' },
})
export class CustomUnavailableItemsComponent extends BasketProductsBase {
  private readonly modalController = inject(ModalController);
  private readonly availabilityService = inject(AvailabilityService);

  /**
   * Set by the opener. The default empty list lets the template's loop run before lines are given.
   */
  @Input() invalids: BasketProduct[] = [];
  /** They are out of the bag already, and there is nothing to ask. */
  @Input() areRemoved = false;

  /**
   * Doesn't navigate by itself: it closes with true, just as goToCart does, so the result doesn't
   * tell the two buttons apart.
   */
  goToMenu(): void {
    this.submitDecision();
  }

  goToCart(): void {
    this.submitDecision();
  }

  /**
   * The flag is cleared before the dialog closes, so code that waits for the dismissal already
   * finds it false.
   */
  submitDecision(): void {
    this.availabilityService.locationIsClosed = false;
    // Needs no catch of its own, as dismissModal turns a rejected dismissal into false.
    void this.dismissModal(true);
  }

  /**
   * The result becomes the data that Ionic hands to whoever awaits the dismissal: true to go on,
   * false to leave things as they are.
   */
  async dismissModal(result?: boolean): Promise<void> {
    await this.modalController.dismiss(result).catch(() => false); // it is closed already
  }
}
