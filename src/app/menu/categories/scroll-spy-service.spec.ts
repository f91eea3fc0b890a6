/*
 * Plays a scrolling page to the service with faked section positions and a hand-driven scroll
 * event, and reads the active section after each step.
 */
import { TestBed } from '@angular/core/testing';
import type { IonContent } from '@ionic/angular/ion-content';
import { Subject } from 'rxjs';
import { ScrollSpyService } from './scroll-spy-service';

it('tells the section under the navigation bar, but for those that a jump passes', async () => {
  // The first layout is a covered page without sections: the service has to pick the one that
  // isn't hidden.
  document.body.innerHTML = `
    <app-custom-menu-card-grid-layout class="ion-page-hidden"></app-custom-menu-card-grid-layout>
    <app-custom-menu-card-grid-layout>
      <app-categories-navbar><div class="navbar"></div></app-categories-navbar>
      <div class="categories-wrapper">
        <section class="category-section category11" id="section-0"></section>
        <section class="category-section category12" id="section-1"></section>
        <section class="category-section category13" id="section-2"></section>
      </div>
    </app-custom-menu-card-grid-layout>`;
  let scrolled = 0;
  document.querySelectorAll('section').forEach((section, place) => {
    // Sections start 500 pixels apart and move up as the page scrolls. The bars have no height
    // here, so the limit is the gap of 10 alone: at 489 the second section stands at 11, at 490 it
    // stands at 10 and counts.
    section.getBoundingClientRect = () => ({ top: place * 500 - scrolled }) as DOMRect;
  });
  const ionScroll = new Subject<void>();
  const scrollTo = (top: number) => {
    scrolled = top;
    ionScroll.next();
  };
  const scrollByPoint = async (_: number, distance: number) => {
    // This event comes while the jump is pending, so the second section must not become active
    // although it is at the top.
    scrollTo(500); // on the way
    expect(spy.activeSectionIndex$.value).toBe(0);
    scrolled += distance;
  };
  const content = { ionScroll, scrollByPoint } as unknown as IonContent;
  const spy = TestBed.configureTestingModule({ providers: [ScrollSpyService] }).inject(ScrollSpyService);

  spy.init(false, true, content);
  scrollTo(489);
  expect(spy.activeSectionIndex$.value).toBe(0);
  scrollTo(490); // ten pixels early
  expect(spy.activeSectionIndex$.value).toBe(1);
  scrollTo(0);
  await spy.scrollToItem('.category13', content);
  // The jump is over, so scroll events count again.
  scrollTo(1000);
  expect(spy.activeSectionIndex$.value).toBe(2);
  document.body.innerHTML = '';
});
