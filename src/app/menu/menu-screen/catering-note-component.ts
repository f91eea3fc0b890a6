/*
 * Shows one of three texts, chosen by two inputs: the detailed plan for a catering menu with a
 * store, a short one for a catering menu without, and otherwise an invitation with a button.
 */
import { ChangeDetectionStrategy, Component, EventEmitter, Input, Output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** How long catering takes; on the ordering site, that there is catering at all. */
@Component({
  selector: 'app-catering-note',
  imports: [TranslatePipe],
  template: `
    @if (isCateringMenu && hasStore) {
      <h2>{{ texts + 'loc_catering_prep' | translate }}</h2>
      <p>
        <b>{{ texts + 'loc_catering_heading' | translate }}</b>
      </p>
      @for (line of [1, 2, 3]; track line) {
        <p>{{ texts + 'loc_catering_plan_' + line | translate }}</p>
      }
    } @else if (isCateringMenu) {
      <h2>{{ texts + 'catering_prep' | translate }}</h2>
      <p>{{ texts + 'catering_plan' | translate }}</p>
    } @else {
      <h2>{{ texts + 'catering_here' | translate }}</h2>
      <p>{{ texts + 'catering_detail_info' | translate }}</p>
      <button type="button" class="btn--secondary--sm" (click)="open.emit()">
        {{ texts + 'catering_menu' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
      justify-items: start;
      margin-top: 20px;
      padding: 20px;
      border-radius: var(--radius-lg);
      background: var(--stage-lilac);
      font-size: var(--text-p3);
    }

    h2 {
      font-size: var(--text-h4);
    }

    button {
      margin-top: 6px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CateringNoteComponent {
  @Input() isCateringMenu = false;
  /**
   * Matters only together with the catering flag; on an ordinary menu the invitation shows either
   * way.
   */
  @Input() hasStore = false;
  /**
   * Fires from the button of the invitation; the parent decides what opens.
   */
  @Output() readonly open = new EventEmitter<void>();

  protected readonly texts = 'Common.Catering_Details.';
}
