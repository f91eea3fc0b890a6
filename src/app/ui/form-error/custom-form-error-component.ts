import { Component } from '@angular/core';
import { SvgIconComponent } from '../icon/svg-icon-component';
import { FormErrorBase } from './form-error-base';

/** A message under a form field, shown once the guest has changed the field and it has the error named by `key`. */
@Component({
  selector: 'app-custom-form-error',
  template: `
    @if (control?.dirty && control?.errors?.[key]) {
      <div [class]="style"><svg type="16-warning"></svg><ng-content /></div>
    }
  `,
  imports: [SvgIconComponent],
})
export class CustomFormErrorComponent extends FormErrorBase {}
