import { Directive, Input } from '@angular/core';
import type { AbstractControl } from '@angular/forms';

/** What a message under a form field is about; when it shows is up to the brand's component. */
@Directive()
export abstract class FormErrorBase {
  @Input() control: AbstractControl | null = null;
  /** The error that the message explains. */
  @Input() key = 'required';
  /** The CSS classes of the message. */
  @Input() style = 'invalid-feedback';
}
