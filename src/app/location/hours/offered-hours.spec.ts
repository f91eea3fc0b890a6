/*
 * Checks which sections offeredHours gives for a store and what hours they show, first on its
 * plain result and then through the tabs component, where online ordering also decides whether a
 * week is drawn.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Restaurant } from '../../core/models/stores/restaurant';
import { CustomBasicLocationHoursTabsComponent } from './custom-basic-location-hours-tabs-component';
import { offeredHours } from './offered-hours';

/**
 * A calendar that is open on Monday alone, from 10:00 to the given end.
 */
const week = (type: string, end: string) => ({
  type,
  ranges: [{ start: '20250303 10:00', end: `20250303 ${end}`, weekday: 'Mon' }],
});

it('shows curbside and drive-thru with the hours of the store, unless they have their own', () => {
  const store = new Restaurant({
    utcoffset: -5,
    canpickup: true,
    supportscurbside: true,
    supportsdrivethru: true,
    candeliver: true,
    calendars: [week('business', '22:00'), week('drivethru', '23:00')],
  });
  // The days start with Sunday, so index 1 is Monday. Curbside has no calendar and takes 22:00
  // from business, drive-thru has its own 23:00, and delivery without one is closed.
  expect(offeredHours(store).map(({ section, days }) => [section, days[1].hours])).toEqual([
    ['deliveryHours', 'Closed'],
    ['pickupHours', '10:00 AM to 10:00 PM'],
    ['curbsideHours', '10:00 AM to 10:00 PM'],
    ['driveThruHours', '10:00 AM to 11:00 PM'],
  ]);
  // Without calendars there are no sections, even with pickup and delivery on.
  expect(offeredHours(new Restaurant({ canpickup: true, candeliver: true }))).toEqual([]);
});

it('shows no hours for orders that the store takes only at its counter, but those of its deliveries', () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(CustomBasicLocationHoursTabsComponent);
  const offers = { canpickup: true, supportsdispatch: true, isavailable: false };
  fixture.componentRef.setInput('location', new Restaurant({ ...offers, calendars: [week('business', '22:00')] }));
  fixture.detectChanges();
  const page: HTMLElement = fixture.nativeElement;
  // Pickup is the starting section, and its week is withheld without online ordering; the delivery
  // week appears once its button is pressed.
  expect(page.querySelector('dl')).toBeNull();
  page.querySelector<HTMLElement>('#deliveryHours')!.click();
  fixture.detectChanges();
  expect(page.querySelector('dl')?.textContent).toContain('Sunday:');
  expect(page.querySelector('[aria-pressed="true"]')?.id).toBe('deliveryHours');
});
