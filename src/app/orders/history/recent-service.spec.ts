/*
 * Fixes the clock so that one order lies exactly on the age limit and another one second inside
 * it.
 */
import { TestBed } from '@angular/core/testing';
import { Order } from '../../core/models/orders/order';
import { GlobalService } from '../../core/services/global-service';
import { OffsetDate } from '../../core/util/time/offset-date';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { RecentService } from './recent-service';

it('shows no order of more than ninety days ago', () => {
  const now = new Date('2025-03-04T17:00:00Z');
  TestBed.configureTestingModule({
    providers: [
      { provide: DialogOpener, useValue: {} },
      { provide: GlobalService, useValue: { getNow: () => now } },
    ],
  });
  const service = TestBed.inject(RecentService);
  const placed = (text: string | null) => {
    const order = new Order();
    order.timeplaced = text ? OffsetDate.at(new Date(text), -5) : null;
    return order;
  };
  // With 90 days in force the limit is 90 × 86,400,000 ms before `now`, the first time to the
  // second. The comparison is strict, so that order drops out, as does one without a time.
  const [atTheLimit, later, unknown] = ['2024-12-04T17:00:00Z', '2024-12-04T17:00:01Z', null].map(placed);
  expect(service.checkOldestSupportedDay([atTheLimit, later, unknown])).toEqual([later]);
  expect(service.checkOldestSupportedDay(null)).toBeNull();
});
