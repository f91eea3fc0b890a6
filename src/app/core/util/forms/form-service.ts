import { Injectable } from '@angular/core';
import type { AbstractControl, FormGroup } from '@angular/forms';

@Injectable({ providedIn: 'root' })
export class FormService {
  /**
   * Makes every message of a form show, before a page looks whether it may be sent. Errors that were set from outside, such
   * as the server's, give way to fresh validation.
   */
  dirtyForm(form: FormGroup, notify = true): void {
    form.markAsDirty();
    form.markAllAsTouched();
    for (const control of Object.values<AbstractControl>(form.controls)) {
      control.setErrors(null, { emitEvent: notify });
      control.markAsDirty();
      control.updateValueAndValidity({ emitEvent: notify });
    }
    form.updateValueAndValidity({ emitEvent: notify });
  }
}
