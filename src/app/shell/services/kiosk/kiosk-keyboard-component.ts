import { Component, ViewEncapsulation, computed, input, output } from '@angular/core';
import { type KeyboardLayout, keyboardLayouts } from './keyboard-layouts';

/** The kiosk's keyboard at the foot of the screen. The field keeps the focus while its keys are pressed. */
@Component({
  selector: 'app-kiosk-keyboard',
  template: `
    @for (row of rows(); track $index) {
      <div class="row">
        @for (key of row; track $index) {
          <span class="key" [attr.data-key]="key" (pointerdown)="pressed.emit(key)">{{ label(key) }}</span>
        }
      </div>
    }
  `,
  styleUrl: './kiosk-keyboard-component.scss',
  encapsulation: ViewEncapsulation.None, // the page above has to make room
  host: {
    'aria-hidden': 'true',
    '[class.show]': 'shown()',
    '(mousedown)': '$event.preventDefault(); $event.stopPropagation()',
  },
})
export class KioskKeyboardComponent {
  readonly layout = input.required<KeyboardLayout>();
  readonly shown = input.required<boolean>();
  readonly pressed = output<string>();

  protected readonly rows = computed(() => keyboardLayouts[this.layout()].map((row) => row.split(' ')));

  protected label(key: string): string {
    return key === '{bksp}' ? 'delete' : key.replace(/^\{(\w+)\}$/, '$1');
  }
}
