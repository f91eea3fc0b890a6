import {
  type AfterViewInit,
  Component,
  ElementRef,
  EventEmitter,
  Input,
  Output,
  ViewChild,
  inject,
} from '@angular/core';
import { SvgIconComponent } from '../icon/svg-icon-component';
import { focusWhenPresented } from './focus-when-presented';

/**
 * The title bar of a dialog with its awning and the close control; it stays while a long dialog scrolls. The title takes the
 * focus when the dialog opens, so that screen readers begin with it.
 */
@Component({
  selector: 'app-dialog-head',
  imports: [SvgIconComponent],
  template: `
    <div class="bar">
      <ng-content />
      @if (heading) {
        <h2 #title class="h3" [id]="headingId" tabindex="-1">{{ heading }}</h2>
      }
      <button type="button" [attr.aria-label]="closeLabel" (click)="closed.emit($event)">
        <svg type="close-16"></svg>
      </button>
    </div>
    <div class="awning"></div>
  `,
  styleUrl: './dialog-head-component.scss',
})
export class DialogHeadComponent implements AfterViewInit {
  @Input({ required: true }) heading?: string | null;
  @Input({ required: true }) headingId = '';
  @Input() closeLabel = 'Close dialog';
  @Output() readonly closed = new EventEmitter<MouseEvent>();

  @ViewChild('title') private title?: ElementRef<HTMLElement>;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngAfterViewInit(): void {
    focusWhenPresented(this.host, () => this.title?.nativeElement);
  }

  focus(): void {
    this.title?.nativeElement.focus();
  }
}
