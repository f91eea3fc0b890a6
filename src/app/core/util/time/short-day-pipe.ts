import { Pipe, type PipeTransform } from '@angular/core';

/**
 * "2025-03-31" → "03/31/25". In place of the framework's date pipe, whose tables of a whole language would come with the first
 * download.
 */
@Pipe({ name: 'shortDay' })
export class ShortDayPipe implements PipeTransform {
  transform(date: string | null | undefined): string {
    const day = new Date(/^\d{4}-\d\d-\d\d$/.test(date ?? '') ? `${date}T00:00` : (date ?? ''));
    if (Number.isNaN(day.valueOf())) return '';
    return day.toLocaleDateString('en-US', { month: '2-digit', day: '2-digit', year: '2-digit' });
  }
}
