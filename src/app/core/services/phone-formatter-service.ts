import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class PhoneFormatterService {
  /** Puts a phone number into shape while the guest types it: "(555) 234 5678". */
  format(text: string | null | undefined): string | undefined {
    if (!text) return undefined;
    const digits = text
      .replace(/\D/g, '')
      .replace(/^[01]/, '') // the country code
      .replace(/^(\d{3})[01]/, '$1'); // no local number begins so
    if (digits.length <= 3) return digits;
    const grouped = `(${digits.slice(0, 3)}) ${digits.slice(3)}`;
    return (grouped.length > 9 ? `${grouped.slice(0, 9)} ${grouped.slice(9)}` : grouped).slice(0, 14);
  }
}
