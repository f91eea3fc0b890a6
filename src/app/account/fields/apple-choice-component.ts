import { Component, EventEmitter, Input, Output } from '@angular/core';
import { SiwaModule } from '../../api/identity/siwa-module';
import type { NativeAppleAnswer, WebAppleAnswer } from '../../api/identity/siwa-service';

export type AppleAnswer = WebAppleAnswer | NativeAppleAnswer;

/** "Sign in with Apple" above a form, or the form. Keeps its place until Apple has answered, so that no field moves away. */
@Component({
  selector: 'app-apple-choice',
  imports: [SiwaModule],
  host: { class: 'not-on-kiosk' }, // Apple asks in a window of its own
  template: `
    <div class="button"><core-siwa-button [buttonText]="buttonText" (appleUser)="appleUser.emit($event)" /></div>
    <p>or</p>
  `,
  styles: `
    :host {
      display: grid;
      gap: 14px;
    }

    .button {
      min-height: 52px;
    }

    p {
      display: flex;
      align-items: center;
      gap: 14px;
      margin: 0;
      color: var(--color-gray-500);
      font-weight: 650;

      &::before,
      &::after {
        content: '';
        flex: 1;
        height: 1.5px;
        background: var(--color-gray-300);
      }
    }
  `,
})
export class AppleChoiceComponent {
  /** A key of the text table. */
  @Input({ required: true }) buttonText = '';
  @Output() readonly appleUser = new EventEmitter<AppleAnswer>();
}
