import type { ElementRef } from '@angular/core';
import {
  type AfterViewInit,
  ChangeDetectionStrategy,
  ChangeDetectorRef,
  Component,
  Input,
  type OnDestroy,
  ViewChild,
  inject,
} from '@angular/core';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/** What the controls of a row are called, and what is said when it has moved. */
export interface SlideRowTexts {
  controls: string;
  pages: string;
  previous: string;
  next: string;
  /** The number of the page follows. */
  page: string;
  movedBack: string;
  movedOn: string;
}

/** Cards side by side that scroll like any list; buttons turn the pages where there are more than fit. */
@Component({
  selector: 'app-slide-row',
  imports: [SvgIconComponent],
  templateUrl: './slide-row-component.html',
  styleUrl: './slide-row-component.scss',
  host: {
    '[style.--per-view]': 'perView',
    '[style.--per-view-wide]': 'perViewWide ?? perView',
    '[class.centred]': 'centred',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SlideRowComponent implements AfterViewInit, OnDestroy {
  @Input({ required: true }) texts!: SlideRowTexts;
  /** Id of the row's heading. */
  @Input({ required: true }) labelledBy = '';
  @Input() perView = 2;
  @Input() perViewWide?: number;
  /** Slides that one page turn moves by. */
  @Input() group = 1;
  @Input() showControls = false;
  /** Slides that don't fill the row stand in its middle. */
  @Input() centred = false;

  @ViewChild('row', { static: true }) private readonly row!: ElementRef<HTMLElement>;

  page = 0;
  /** Numbers of the pages, from 0. */
  pages: number[] = [0];
  said = '';

  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly sizes = new ResizeObserver(() => this.settle());
  private readonly changes = new MutationObserver(() => this.settle());
  private rest?: ReturnType<typeof setTimeout>;

  ngAfterViewInit(): void {
    const row = this.row.nativeElement;
    this.sizes.observe(row);
    this.changes.observe(row, { childList: true });
  }

  ngOnDestroy(): void {
    clearTimeout(this.rest);
    this.sizes.disconnect();
    this.changes.disconnect();
  }

  turnTo(page: number, said = this.texts.page + (page + 1)): void {
    if (page < 0 || page >= this.pages.length) return;
    this.page = page;
    this.said = said;
    const { stride, last } = this.measure();
    const behavior = matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';
    this.row.nativeElement.scrollTo({ left: Math.min(page * this.group, last) * stride, behavior });
  }

  /** The guest may also have dragged the row. */
  protected onScroll(): void {
    clearTimeout(this.rest);
    this.rest = setTimeout(() => this.settle(), 120);
  }

  private settle(): void {
    const { scrollLeft, clientWidth, scrollWidth } = this.row.nativeElement;
    const { stride, last } = this.measure();
    this.pages = Array.from({ length: Math.ceil(last / this.group) + 1 }, (_, page) => page);
    const isAtEnd = last > 0 && scrollLeft + clientWidth >= scrollWidth - 2;
    const end = this.pages.length - 1;
    this.page = isAtEnd ? end : Math.min(Math.round(scrollLeft / stride / this.group), end);
    this.changeDetectorRef.markForCheck();
  }

  /** From one slide to the next in pixels, and the slide that stands first at the row's end. */
  private measure(): { stride: number; last: number } {
    const row = this.row.nativeElement;
    const [first, second] = Array.from(row.children) as HTMLElement[];
    const stride = second ? second.offsetLeft - first.offsetLeft : row.clientWidth;
    const gap = first ? stride - first.offsetWidth : 0;
    const style = getComputedStyle(row);
    const room = row.clientWidth - parseFloat(style.paddingLeft) - parseFloat(style.paddingRight);
    const fitting = Math.max(1, Math.floor((room + gap + 1) / (stride || 1)));
    return { stride: stride || 1, last: Math.max(0, row.children.length - fitting) };
  }
}
