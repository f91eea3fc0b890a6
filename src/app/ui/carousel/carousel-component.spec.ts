/*
 * Drives a three-slide carousel through a `SlidesController` and checks three things after its
 * moves: the active index, which slides are inert, and which moves `slideChange` tells the page
 * about.
 */
import { Component, ViewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CarouselComponent } from './carousel-component';
import { SlidesController } from './slides-controller';

@Component({
  imports: [CarouselComponent],
  template: `
    <app-carousel (slideChange)="seen.push($event)">
      <p>1</p>
      <p>2</p>
      <p>3</p>
    </app-carousel>
  `,
})
class Page {
  @ViewChild(CarouselComponent) carousel!: CarouselComponent;
  seen: number[] = [];
}

it('moves by call where it is not locked, and keeps the focus out of hidden slides', async () => {
  const fixture = TestBed.createComponent(Page);
  fixture.detectChanges();
  const { carousel, seen } = fixture.componentInstance;
  const slides = new SlidesController(carousel);
  const open = () => Array.from<HTMLElement>(fixture.nativeElement.querySelectorAll('p')).map(({ inert }) => !inert);
  expect(open()).toEqual([true, false, false]);

  // This lock concerns dragging, so `slideNext` still arrives at 1; the lock on going back does
  // stop `slidePrev`.
  await slides.lockSwipes(true);
  await slides.slideNext();
  expect(await slides.getActiveIndex()).toBe(1);
  await slides.lockSwipeToPrev(true);
  await slides.slidePrev();
  expect(await slides.getActiveIndex()).toBe(1);
  // The 9 is clamped to the last index, 2. The false keeps this move out of `seen`, which holds
  // just the 1 from `slideNext`.
  await slides.slideTo(9, 0, false);
  expect(open()).toEqual([false, false, true]);
  expect(seen).toEqual([1]);
});
