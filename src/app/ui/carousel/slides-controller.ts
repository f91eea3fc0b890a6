import type { CarouselComponent } from './carousel-component';

/** Moves one carousel. Moves are answered when they start, not when the slide has arrived. */
export class SlidesController {
  constructor(private readonly carousel: CarouselComponent) {}

  async getActiveIndex(): Promise<number> {
    return this.carousel.activeIndex;
  }

  async slideTo(index: number, speed?: number, runCallbacks?: boolean): Promise<void> {
    this.carousel.slideTo(index, speed, runCallbacks);
  }

  async slideNext(speed?: number, runCallbacks?: boolean): Promise<void> {
    this.carousel.slideTo(this.carousel.activeIndex + 1, speed, runCallbacks);
  }

  async slidePrev(speed?: number, runCallbacks?: boolean): Promise<void> {
    this.carousel.slideTo(this.carousel.activeIndex - 1, speed, runCallbacks);
  }

  async lockSwipeToPrev(lock: boolean): Promise<void> {
    this.carousel.allowSlidePrev = !lock;
  }

  async lockSwipeToNext(lock: boolean): Promise<void> {
    this.carousel.allowSlideNext = !lock;
  }

  /** Against dragging only; moves by call still work. */
  async lockSwipes(lock: boolean): Promise<void> {
    this.carousel.allowTouchMove = !lock;
  }

  async update(): Promise<void> {
    this.carousel.update();
  }
}
