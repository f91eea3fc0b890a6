/*
 * Draws an icon beside a title and a line of text, in a box whose status role lets screen readers
 * announce it without taking the focus. It keeps no state: PopoverService passes the three inputs
 * as component props.
 */
import { Component, Input } from '@angular/core';
import { SvgIconComponent } from '../icon/svg-icon-component';

/** A short confirmation, such as "Item Added". */
@Component({
  selector: 'popover',
  template: `
    <div class="message" role="status">
      <svg [type]="icon"></svg>
      <div>
        <b>{{ title }}</b>
        <p>{{ message }}</p>
      </div>
    </div>
  `,
  styles: `
    .message {
      display: flex;
      gap: 12px;
      align-items: center;
      padding: 14px 20px 14px 16px;
      background: var(--color-off-black);
      color: var(--color-white);
    }

    .icon {
      color: var(--color-pickle);
      font-size: 28px;
    }

    b {
      font-weight: 750;
    }

    p {
      font-size: var(--text-p3);
    }
  `,
  imports: [SvgIconComponent],
})
export class PopoverComponent {
  @Input() title = '';
  @Input() message = '';
  @Input() icon = '';
}
