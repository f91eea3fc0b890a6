import type { ElementRef } from '@angular/core';
import { Component, EventEmitter, Input, Output, ViewChild } from '@angular/core';

/** An on-off switch that only asks: it moves when its owner sets `checked`. */
@Component({
  selector: 'app-toggle-button',
  template: `
    <input
      #input
      type="checkbox"
      role="switch"
      class="sr-only"
      [id]="toggleId"
      [checked]="checked"
      [attr.aria-checked]="checked"
      [attr.aria-label]="label || null"
      (click)="onToggle($event)"
    />
    <label [for]="toggleId">
      <span class="on">{{ onText }}</span>
      <span class="off">{{ offText }}</span>
    </label>
  `,
  styleUrl: './toggle-button-component.scss',
})
export class ToggleButtonComponent {
  @Input() toggleId = 'c-toggle';
  @Input() checked = false;
  @Input() onText = 'ON';
  @Input() offText = 'OFF';
  /** What it switches, for screen readers; without it they read the texts inside. */
  @Input() label = '';
  /** The wanted state. */
  @Output() readonly toggleChange = new EventEmitter<boolean>();

  @ViewChild('input', { static: true }) private readonly input!: ElementRef<HTMLInputElement>;

  onToggle(event: Event): void {
    event.preventDefault();
    this.toggleChange.emit(!this.checked);
    // After a refused press the browser draws the box as it was before, whatever the owner has set meanwhile.
    setTimeout(() => (this.input.nativeElement.checked = this.checked));
  }
}
