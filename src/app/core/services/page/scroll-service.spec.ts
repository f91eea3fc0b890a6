/*
 * Checks that a subscriber first hears the latest target sent before it came, then later ones in
 * order.
 */
import { TestBed } from '@angular/core/testing';
import { ScrollService } from './scroll-service';

it('tells the last place also to who comes late', () => {
  const service = TestBed.inject(ScrollService);
  const heard: unknown[] = [];
  service.scrollTo('drinks');
  service.scrollSubscription().subscribe((target) => heard.push(target));
  service.scrollTo('sides');
  expect(heard).toEqual(['drinks', 'sides']);
});
