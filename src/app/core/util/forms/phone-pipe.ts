import { Pipe, type PipeTransform } from '@angular/core';

/** "5551234567" reads "(555) 123-4567"; numbers of another length stay as they are. */
@Pipe({ name: 'phone' })
export class PhonePipe implements PipeTransform {
  transform(value: unknown): string {
    const phone = String(value ?? '');
    if (phone.length === 10) return `(${phone.slice(0, 3)}) ${phone.slice(3, 6)}-${phone.slice(6)}`;
    return phone.length === 7 ? `${phone.slice(0, 3)}-${phone.slice(3)}` : phone;
  }
}
