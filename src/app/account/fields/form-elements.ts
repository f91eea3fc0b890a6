import type { FormGroup } from '@angular/forms';

/** Browsers may fill in a password without telling the page: what stands in the field then becomes the form's value. */
export function adoptFilledValue(host: HTMLElement, id: string, form: FormGroup, name = id): void {
  const value = host.querySelector<HTMLInputElement>(`#${id}`)?.value;
  const control = form.get(name);
  if (value && control && value !== control.value) control.setValue(value, { emitEvent: false });
}

/** Makes every message of a refused form show, and leads the guest to the first. */
export function focusFirstInvalid(host: HTMLElement, form: FormGroup): void {
  if (!form.invalid) return;
  form.markAllAsTouched();
  setTimeout(() => host.querySelector<HTMLElement>('input.ng-invalid')?.focus());
}
