/*
 * Validators run on bare controls where the value alone decides, and inside a form where one
 * control depends on another or on errors set from outside.
 */
import { FormControl, FormGroup } from '@angular/forms';
import { FormService } from './form-service';
import {
  birthdayValidator,
  emailValidator,
  forbiddenCharactersValidator,
  matchFieldValidator,
} from './form-validators';

describe('form validators', () => {
  // The third column holds values that must pass, the fourth values that must fail. Empty text and
  // null pass in each row, so a field that must be filled needs a validator of its own for that.
  it.each([
    [
      'birthday',
      birthdayValidator,
      ['02/29', '2/9', '12/31', '', null],
      ['13/01', '02/30', '00/10', '4/31', '1/1/2000', 'May'],
    ],
    ['characters', forbiddenCharactersValidator(), ['Tom & Jerry', '', null], ['a<b', '«Ann»', 'Ann＞']],
    [
      'email',
      emailValidator(),
      ['ann.lee@mail.tarvos.test', 'a+b%c@x-1.museum', 'ann@tarvos.io', '', null],
      ['ann..lee@tarvos.test', 'ann@tarvos.t', 'ann@-tarvos.test', 'ann@tarvos', 'ann lee@tarvos.test', '@tarvos.test'],
    ],
  ])('%s', (_name, validator, good, bad) => {
    // Filtering down to the wrongly judged values makes a failed expectation name them.
    expect(good.filter((value) => validator(new FormControl(value)))).toEqual([]);
    expect(bad.filter((value) => !validator(new FormControl(value)))).toEqual([]);
  });

  it('checks a confirmation again when the password changes', () => {
    const password = new FormControl('secret1');
    const confirmation = new FormControl('secret1', matchFieldValidator('password'));
    const form = new FormGroup({ password, confirmation });
    form.updateValueAndValidity();
    // The validator looks up its sibling and subscribes to it on its first run inside a parent.
    // Validating the form does not run the validators of its controls, so without this line the
    // change of the password would go unnoticed.
    confirmation.updateValueAndValidity();
    password.setValue('secret2');
    expect(confirmation.errors).toEqual({ matchField: true });
    password.setValue('secret1');
    expect(form.valid).toBe(true);
  });

  it('replaces errors of the server by fresh validation when a form is sent', () => {
    const email = new FormControl('ann', emailValidator());
    const name = new FormControl('Ann');
    const form = new FormGroup({ email, name });
    // `name` has no validator, so nothing but the clearing in `dirtyForm` can remove this error.
    name.setErrors({ server: true });
    new FormService().dirtyForm(form);
    expect(name.errors).toBeNull();
    expect(email.errors).toEqual({ email: true });
    expect(email.dirty && form.dirty).toBe(true);
  });
});
