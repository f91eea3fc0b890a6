/*
 * Turns an order's status into a line with three marks. `trackerProgress` gives the step reached
 * and the part of the way beyond it; the template takes the width of the fill from both, and the
 * icons and the current mark from the step alone.
 */
import { Component, Input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type TrackerProgress, trackerProgress } from './tracker-steps';

/** The line from received to ready for orders that guests collect. */
@Component({
  selector: 'app-order-status-tracker',
  imports: [TranslatePipe],
  template: `
    <h2>{{ 'Order.order_status' | translate }}</h2>
    <div class="c-tracker">
      <div class="c-tracker__line" aria-hidden="true">
        <div
          class="c-tracker__fill"
          [class.half]="progress.onTheWay"
          [style.width.%]="(progress.step + progress.onTheWay) * 50"
        ></div>
      </div>
      <ol>
        @for (label of ['received', 'prepping', 'ready']; track label; let step = $index) {
          <li [class.current]="step === progress.step" [attr.aria-current]="step === progress.step ? 'step' : null">
            <img
              src="/assets/icons/circle-status-{{ step <= progress.step ? 'completed' : 'progress' }}.svg"
              alt=""
              width="36"
              height="36"
            />
            {{ 'Order.ready_time_labels.' + label | translate }}
          </li>
        }
      </ol>
    </div>
  `,
  styleUrl: './order-status-tracker-component.scss',
})
export class OrderStatusTrackerComponent {
  /** As `orderProgress` tells it. */
  @Input({ required: true }) status!: string | null;

  /**
   * Worked out at each read, so it follows the input without a copy to keep in step. Three marks
   * have two gaps, hence 50 percent for each step: on the way gives (0 + 0.5) * 50 = 25, ready
   * gives 100. A null status stays at 0.
   */
  protected get progress(): TrackerProgress {
    return trackerProgress(this.status);
  }
}
