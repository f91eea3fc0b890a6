import {
  type AfterContentInit,
  Component,
  ElementRef,
  EventEmitter,
  Input,
  type OnDestroy,
  type OnInit,
  Output,
  ViewEncapsulation,
  inject,
} from '@angular/core';

export interface CarouselOptions {
  /** Whether the guest may drag; else slides move by call only. */
  allowTouchMove?: boolean;
  allowSlidePrev?: boolean;
  allowSlideNext?: boolean;
  /** As high as its present slide, in place of the highest. */
  autoHeight?: boolean;
  /** More than one lets the neighbours look in from the sides. */
  slidesPerView?: number;
  /** In pixels. */
  spaceBetween?: number;
}

/**
 * Slides in a row: every child element is one. Pages move them through a `SlidesController`. Slides out of place are inert,
 * else the focus would scroll to them.
 */
@Component({
  selector: 'app-carousel',
  template: '<ng-content />',
  styleUrl: './carousel-component.scss',
  host: {
    '[class.still]': '!allowTouchMove',
    '[style.--slides-per-view]': 'options.slidesPerView',
    '[style.--slide-gap.px]': 'options.spaceBetween',
    '(touchstart)': 'onTouch()',
    '(scroll)': 'onScroll()',
    '(scrollend)': 'settle()',
  },
  encapsulation: ViewEncapsulation.None, // the slides belong to the page
})
export class CarouselComponent implements OnInit, AfterContentInit, OnDestroy {
  @Input() options: CarouselOptions = {};
  /** The new slide's index, as soon as a move by call starts or a drag has ended. */
  @Output() readonly slideChange = new EventEmitter<number>();
  /** While the guest drags, and until the slides stand still. */
  @Output() readonly sliderMove = new EventEmitter<void>();
  @Output() readonly slideTransitionEnd = new EventEmitter<void>();

  activeIndex = 0;
  allowSlidePrev = true;
  allowSlideNext = true;
  allowTouchMove = true;

  private dragged = false;
  /** On its way to a slide by call. */
  private called = false;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly sizes = new ResizeObserver(() => this.fit());
  private readonly changes = new MutationObserver(() => this.update());
  private width = 0;
  private rest?: ReturnType<typeof setTimeout>;

  ngOnInit(): void {
    const { allowSlidePrev = true, allowSlideNext = true, allowTouchMove = true } = this.options;
    Object.assign(this, { allowSlidePrev, allowSlideNext, allowTouchMove });
  }

  ngAfterContentInit(): void {
    this.sizes.observe(this.host);
    this.changes.observe(this.host, { childList: true });
    this.update();
  }

  ngOnDestroy(): void {
    clearTimeout(this.rest);
    this.sizes.disconnect();
    this.changes.disconnect();
  }

  /** `speed` 0 moves without a transition; with `runCallbacks` false nobody is told. */
  slideTo(index: number, speed?: number, runCallbacks = true): void {
    const next = Math.max(0, Math.min(index, this.slides.length - 1));
    const locked = next < this.activeIndex ? !this.allowSlidePrev : next > this.activeIndex && !this.allowSlideNext;
    if (locked) return;
    this.dragged = false;
    this.called = true;
    this.activate(next, runCallbacks);
    this.align(speed === 0 || matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth');
  }

  /** Takes over slides that came or went. */
  update(): void {
    const last = this.slides.length - 1;
    if (last >= 0 && this.activeIndex > last) return this.activate(last, true); // the present slide was taken away
    this.slides.forEach((slide, index) => {
      slide.inert = index !== this.activeIndex;
      this.sizes.observe(slide);
    });
    this.fit();
  }

  protected onTouch(): void {
    this.dragged = true;
    this.called = false;
  }

  protected onScroll(): void {
    if (this.dragged) this.sliderMove.emit();
    if ('onscrollend' in window) return;
    clearTimeout(this.rest);
    this.rest = setTimeout(() => this.settle(), 120);
  }

  /** The guest may have dragged another slide into place. */
  protected settle(): void {
    const distances = this.slides.map((slide) => Math.abs(this.place(slide) - this.host.scrollLeft));
    const nearest = distances.indexOf(Math.min(...distances));
    // Slides that get new content on the way make the browser snap back to the one before.
    const isGuests = this.allowTouchMove && !this.called;
    if (nearest !== this.activeIndex && !isGuests) return this.align('instant');
    const locked = nearest < this.activeIndex ? !this.allowSlidePrev : !this.allowSlideNext;
    if (nearest !== this.activeIndex && locked) return this.align('smooth');
    this.called = false;
    this.dragged = false;
    this.activate(nearest, true);
    this.slideTransitionEnd.emit();
  }

  private get slides(): HTMLElement[] {
    return Array.from(this.host.children) as HTMLElement[];
  }

  private activate(index: number, tell: boolean): void {
    if (index === this.activeIndex || index < 0) return;
    this.activeIndex = index;
    this.update();
    if (tell) this.slideChange.emit(index);
  }

  private align(behavior: ScrollBehavior): void {
    const slide = this.slides[this.activeIndex];
    if (slide) this.host.scrollTo({ left: this.place(slide), behavior });
  }

  /** Where the row stands when the slide is in the middle. */
  private place(slide: HTMLElement): number {
    return slide.offsetLeft - (this.host.clientWidth - slide.offsetWidth) / 2;
  }

  private fit(): void {
    const slide = this.slides[this.activeIndex];
    if (this.options.autoHeight && slide?.offsetHeight) this.host.style.height = `${slide.offsetHeight}px`;
    if (this.width === this.host.clientWidth) return;
    this.width = this.host.clientWidth;
    this.align('instant');
  }
}
