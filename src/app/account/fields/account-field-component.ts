import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { type FormControl, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { PhoneFormatterService } from '../../core/services/phone-formatter-service';
import { formatField } from '../../core/util/forms/field-formats';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import type { AccountField } from './account-field';

/** A text or password field. It complains once the guest has changed and left it, or has tried to send the form. */
@Component({
  selector: 'app-account-field',
  imports: [ReactiveFormsModule, SvgIconComponent, TranslatePipe],
  template: `
    @let isInvalid = control.invalid && control.dirty && control.touched;
    <div class="field" [class.invalid]="isInvalid" [class.has-action]="field.secret || control.disabled">
      <input
        placeholder=" "
        [id]="field.id"
        [attr.name]="field.id"
        [type]="field.secret ? (shown ? 'text' : 'password') : (field.type ?? 'text')"
        [attr.inputmode]="field.type === 'tel' ? 'numeric' : null"
        [attr.autocomplete]="field.autocomplete"
        [attr.autocapitalize]="field.secret || field.type ? 'none' : 'words'"
        [attr.spellcheck]="false"
        [formControl]="control"
        [attr.aria-required]="field.required || null"
        [attr.aria-invalid]="isInvalid || null"
        [attr.aria-describedby]="isInvalid ? field.errorsId : field.hintId"
        (input)="field.type === 'tel' && formatPhone($event)"
      />
      <label [for]="field.id"
        >{{ field.label | translate }}<span aria-hidden="true">{{ field.required ? '*' : '' }}</span></label
      >
      @if (field.secret) {
        <button
          type="button"
          class="field__action"
          [attr.aria-label]="(shown ? 'Hide ' : 'Show ') + field.secret"
          (click)="toggled.emit()"
        >
          <svg [type]="shown ? '16-password-hide' : '16-password-show'"></svg>
        </button>
      } @else if (control.disabled) {
        <span class="field__action"><svg type="lock-outlined-16"></svg></span>
      }
    </div>
    <div role="alert" [id]="field.errorsId">
      @if (isInvalid) {
        @for (error of field.errors; track $index) {
          @if (complainsOf(error[0])) {
            <p class="invalid-feedback"><svg type="16-warning"></svg>{{ error[1] | translate }}</p>
          }
        }
        @if (control.getError('refused'); as reason) {
          <p class="invalid-feedback"><svg type="16-warning"></svg>{{ reason }}</p>
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }

    .has-action input {
      padding-right: 52px;
    }

    span.field__action {
      color: var(--color-gray-500);
    }

    p {
      margin-bottom: 0;
    }
  `,
})
export class AccountFieldComponent {
  private readonly phoneFormatterService = inject(PhoneFormatterService);

  @Input({ required: true }) field!: AccountField;
  @Input({ required: true }) control!: FormControl;
  /** Whether a password can be read. */
  @Input() shown = false;
  /** The guest wants to see the password, or to hide it again. */
  @Output() readonly toggled = new EventEmitter<void>();
  /** A phone number as an edit has left it, for pages that make more of it. */
  @Output() readonly phoneChange = new EventEmitter<string>();

  protected formatPhone(event: Event): void {
    const format = (...parts: [string, string?]) => this.phoneFormatterService.format(...parts) ?? '';
    formatField(event, this.control, format);
    const { value } = this.control;
    if (format(value) === value) this.phoneChange.emit(value); // else pages, which format it anew, would drop a digit
  }

  /** Of an empty field there is only one thing to say. */
  protected complainsOf(error: string): boolean {
    return this.control.hasError('required') ? error === 'required' : this.control.hasError(error);
  }
}
