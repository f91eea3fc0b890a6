import { ChangeDetectionStrategy, Component, Input, ViewChild } from '@angular/core';
import { SvgIconComponent } from '../icon/svg-icon-component';
import { RowPagesDirective } from './row-pages-directive';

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
  imports: [RowPagesDirective, SvgIconComponent],
  templateUrl: './slide-row-component.html',
  styleUrl: './slide-row-component.scss',
  host: {
    '[class.centred]': 'centred',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SlideRowComponent {
  @Input({ required: true }) texts!: SlideRowTexts;
  /** Id of the row's heading. */
  @Input({ required: true }) labelledBy = '';
  /** Slides that one page turn moves by. */
  @Input() group = 1;
  @Input() showControls = false;
  /** Slides that don't fill the row stand in its middle. */
  @Input() centred = false;

  @ViewChild(RowPagesDirective, { static: true }) private readonly row!: RowPagesDirective;

  /** More don't fit beside each other on a phone. */
  protected readonly mostDots = 9;
  said = '';

  turnTo(page: number, said = this.texts.page + (page + 1)): void {
    if (this.row.turnTo(page)) this.said = said;
  }
}
