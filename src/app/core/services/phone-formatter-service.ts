import { Injectable } from '@angular/core';
import { digitsIn } from '../util/forms/field-formats';

@Injectable({ providedIn: 'root' })
export class PhoneFormatterService {
  /** Puts a phone number into shape while the guest types it: "(555) 234 5678". `behind` is what stands after the caret. */
  format(text: string | null | undefined, behind = ''): string | undefined {
    if (!text && !behind) return undefined;
    const typed = digitsIn(text ?? '')
      .replace(/^[01]/, '') // the country code
      .replace(/^(\d{3})[01]/, '$1'); // no local number begins so
    const digits = typed + digitsIn(behind);
    if (digits.length <= 3) return digits;
    const grouped = `(${digits.slice(0, 3)}) ${digits.slice(3)}`;
    return (grouped.length > 9 ? `${grouped.slice(0, 9)} ${grouped.slice(9)}` : grouped).slice(0, 14);
  }
}
