/*
 * Shows one store as a row with a heart button, its name and address, and an edit button. It
 * changes nothing by itself: both buttons only emit, and the parent decides what happens and
 * passes in another store afterwards. With `OnPush`, a changed field inside the same store object
 * is not enough to redraw the row; the parent has to hand over a new object.
 */
import { ChangeDetectionStrategy, Component, EventEmitter, Input, Output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { addressText } from '../../core/util/addresses/address-text';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/** The guest's favourite store, to be given up or exchanged. */
@Component({
  selector: 'app-favorite-store',
  imports: [SvgIconComponent, TranslatePipe],
  template: `
    <button type="button" class="btn--favorite--primary" [attr.aria-label]="removeLabel" (click)="removed.emit()">
      <svg type="heart-filled-24"></svg>
    </button>
    <div>
      <h3 class="h4">{{ store.name }}</h3>
      <p><svg type="map-pin-24"></svg>{{ addressText(store) }}</p>
    </div>
    <button type="button" class="btn--text-link" aria-label="Edit favorite location" (click)="edited.emit()">
      {{ 'Common.Labels.Edit' | translate }}
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: flex-start;
      gap: 10px;
    }

    div {
      flex: 1;
      min-width: 0;
      padding-top: 12px;
    }

    p {
      display: flex;
      gap: 8px;
      margin-top: 8px;
      color: var(--color-gray-600);
      font-size: var(--text-p3);
    }

    p .icon {
      flex: none;
      font-size: 18px;
    }

    .btn--favorite--primary {
      margin-left: -10px; // the heart stands in line with what is above it, not its button
    }

    .btn--text-link {
      justify-content: flex-end; // its text ends where the card's other texts do
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FavoriteStoreComponent {
  @Input({ required: true }) store!: Restaurant;
  /**
   * Read out for the heart button, which has no text of its own.
   */
  @Input({ required: true }) removeLabel = '';
  @Output() readonly removed = new EventEmitter<void>();
  @Output() readonly edited = new EventEmitter<void>();

  /**
   * The template reaches only members of the class, so the imported function has to be put on the
   * instance.
   */
  protected readonly addressText = addressText;
}
