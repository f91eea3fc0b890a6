import { DestroyRef, ElementRef, inject } from '@angular/core';
import type { CarouselComponent, CarouselOptions } from '../../ui/carousel/carousel-component';
import { SlidesController } from '../../ui/carousel/slides-controller';

/** The second slide is drawn anew before it moves in. */
const DRAW_TIME = 15;

/** The two slides of a reward's dialog: the reward, and its code for the till. It lives as long as the dialog that makes it. */
export class TillSlides {
  private readonly destroyRef = inject(DestroyRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly options: CarouselOptions = { allowTouchMove: false, autoHeight: true };
  carousel?: SlidesController;
  isApplying = false;

  get isClosed(): boolean {
    return this.destroyRef.destroyed;
  }

  follow(carousel: CarouselComponent | undefined): void {
    this.carousel = carousel && new SlidesController(carousel);
  }

  /** A second tap meanwhile does nothing: it would redeem the reward twice. */
  async apply(wayToTill: () => Promise<void>): Promise<void> {
    if (this.isApplying) return;
    this.isApplying = true;
    try {
      await wayToTill();
    } finally {
      this.isApplying = false;
    }
  }

  /** Has the reward redeemed and moves on to its code; false when the guest doesn't get to see it. */
  async showCode(redeem: () => Promise<void>): Promise<boolean> {
    if (!this.carousel) return false;
    await redeem();
    await new Promise((resolve) => setTimeout(resolve, DRAW_TIME));
    if (this.isClosed) return false;
    await this.carousel.slideNext();
    // The button that had the focus is out of reach.
    this.host.querySelector<HTMLElement>('app-carousel > :last-child')?.focus({ preventScroll: true });
    return true;
  }

  async dismiss(result?: unknown): Promise<void> {
    await this.host
      .closest('ion-modal')
      ?.dismiss(result)
      .catch(() => false); // it is closed already
  }
}
