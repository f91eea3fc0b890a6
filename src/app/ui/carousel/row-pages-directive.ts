import {
  type AfterViewInit,
  ChangeDetectorRef,
  Directive,
  ElementRef,
  Input,
  type OnDestroy,
  inject,
} from '@angular/core';

/** Of a slide: the browser tells widths in whole pixels. */
const ROUNDING = 0.05;

/**
 * The pages of a row of cards that scrolls like any list, for whatever dots and arrows its owner draws. Unlike the slides of
 * an `app-carousel`, several cards show at once, and all of them can be used.
 */
@Directive({ selector: '[appRowPages]', exportAs: 'rowPages', host: { '(scroll)': 'onScroll()' } })
export class RowPagesDirective implements AfterViewInit, OnDestroy {
  /** Slides that one page turn moves by. */
  @Input() group = 1;

  page = 0;
  /** Numbers of the pages, from 0. */
  pages: number[] = [0];

  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly row = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly sizes = new ResizeObserver(() => this.settle());
  private readonly changes = new MutationObserver(() => this.settle());
  private rest?: ReturnType<typeof setTimeout>;

  ngAfterViewInit(): void {
    this.sizes.observe(this.row);
    this.changes.observe(this.row, { childList: true });
  }

  ngOnDestroy(): void {
    clearTimeout(this.rest);
    this.sizes.disconnect();
    this.changes.disconnect();
  }

  /** False when there is no such page. */
  turnTo(page: number): boolean {
    if (page < 0 || page >= this.pages.length) return false;
    this.page = page;
    const { stride, last } = this.measure();
    const behavior = matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';
    this.row.scrollTo({ left: Math.min(page * this.group, last) * stride, behavior });
    return true;
  }

  /** Finds the pages, and the one at which the row stands. */
  settle(): void {
    const { scrollLeft, clientWidth, scrollWidth } = this.row;
    const { stride, last } = this.measure();
    this.pages = Array.from({ length: Math.ceil(last / this.group) + 1 }, (_, page) => page);
    const isAtEnd = last > 0 && scrollLeft + clientWidth >= scrollWidth - 2;
    const end = this.pages.length - 1;
    this.page = isAtEnd ? end : Math.min(Math.round(scrollLeft / stride / this.group), end);
    this.changeDetectorRef.markForCheck();
  }

  /** The guest may also have dragged the row. */
  protected onScroll(): void {
    clearTimeout(this.rest);
    this.rest = setTimeout(() => this.settle(), 120);
  }

  /** From one slide to the next in pixels, and the slide that stands first at the row's end. */
  private measure(): { stride: number; last: number } {
    const { row } = this;
    const [first, second] = Array.from(row.children) as HTMLElement[];
    const stride = second ? second.offsetLeft - first.offsetLeft : row.clientWidth;
    const gap = first ? stride - first.offsetWidth : 0;
    const style = getComputedStyle(row);
    const room = row.clientWidth - parseFloat(style.paddingLeft) - parseFloat(style.paddingRight);
    const fitting = Math.max(1, Math.floor((room + gap) / (stride || 1) + ROUNDING));
    return { stride: stride || 1, last: Math.max(0, row.children.length - fitting) };
  }
}
