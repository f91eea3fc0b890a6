/*
 * Shows the name of the present category over an Ionic select whose list opens as a popover. Two
 * values run side by side: `label` comes from the page and decides the text and the marked entry,
 * while `selected` holds what was chosen in the list. A choice goes out through
 * `ionChangeHandler`, and the text changes once the page binds a new `label`.
 */
import { Component, EventEmitter, Input, Output, ViewEncapsulation } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import type { Category } from '../../core/models/menu/category';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import { SvgIconComponent } from '../icon/svg-icon-component';

/** A line that names the present category and opens the list of all. The page decides what its name becomes. */
@Component({
  selector: 'custom-dropdown',
  imports: [FormsModule, IonSelect, IonSelectOption, SvgIconComponent],
  template: `
    <div class="c-dropdown">
      <div class="c-dropdown__item">
        <span class="c-dropdown__label">{{ label || placeholder }}</span>
        <ion-select
          class="c-dropdown__select"
          fill="outline"
          interface="popover"
          [attr.aria-label]="label || placeholder"
          [interfaceOptions]="customPopoverOptions"
          [(ngModel)]="selected"
          (ionChange)="handleIonChange()"
        >
          <ion-select-option [value]="null" [class.active]="label === null">{{ placeholder }}</ion-select-option>
          @for (category of categories; track category) {
            @if (!isServiceWare(category)) {
              <ion-select-option [value]="category" [class.active]="label === category.name">{{
                category.name
              }}</ion-select-option>
            }
          }
        </ion-select>
        <svg type="24-dropdown" />
      </div>
    </div>
  `,
  styleUrl: './custom-dropdown-component.scss',
  encapsulation: ViewEncapsulation.None, // the list opens outside the component
})
export class CustomDropdownComponent {
  @Input() categories: Category[] = [];
  /**
   * Compared with category names to mark the active entry, so equal names are marked together.
   * Null marks the entry for all categories; undefined shows the same placeholder without marking
   * that entry.
   */
  @Input() label?: string | null;
  /** The entry for all categories. */
  @Input() placeholder = '';
  /** Null for all categories. */
  @Output() readonly ionChangeHandler = new EventEmitter<Category | null>();

  /**
   * Undefined until something is chosen, null for the entry of all categories.
   */
  selected?: Category | null;
  readonly customPopoverOptions = { cssClass: 'c-dropdown-popover', showBackdrop: false };

  /**
   * Reads `selected` and not the event, so it relies on `ngModel` having stored the choice.
   * Undefined goes out as null, and the page has one value for "all".
   */
  handleIonChange(): void {
    this.ionChangeHandler.emit(this.selected ?? null);
  }

  /** Cutlery and the like, which a guest orders elsewhere. */
  isServiceWare(category: Category): boolean {
    // Decided by metadata, not by name; a match is left out of the list, though it stays in
    // `categories`.
    return hasMetadata(category.metadata, 'display', 'hidden');
  }
}
