import { Directive, ElementRef, EventEmitter, Input, Output, inject } from '@angular/core';
import { isOnTop, tabStops } from './top-layer';

/** A drawer that calls itself modal, though it is part of its page: Tab goes round within it, and Escape asks to close it. */
@Directive({
  selector: '[appModalPanel]',
  // On the panel too, so that a dialog around it doesn't hear the key.
  host: { '(keydown)': 'handleKey($event)', '(document:keydown)': 'handleKey($event)' },
})
export class ModalPanelDirective {
  @Input({ alias: 'appModalPanel', required: true }) isOpen = false;
  @Output() readonly escape = new EventEmitter<void>();

  private readonly panel = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected handleKey(event: KeyboardEvent): void {
    if (!this.isOpen || event.defaultPrevented || !['Tab', 'Escape'].includes(event.key)) return;
    const focused = document.activeElement;
    const owner = focused?.closest('[aria-modal]:not(ion-modal)') ?? this.panel;
    const stops = tabStops(this.panel); // none on a page that was left behind
    if (!stops.length || owner !== this.panel || !isOnTop(this.panel)) return;
    if (event.key === 'Escape') {
      this.escape.emit();
    } else {
      const ahead = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
      if (this.panel.contains(focused) && stops.some((stop) => focused!.compareDocumentPosition(stop) & ahead)) return;
      stops.at(event.shiftKey ? -1 : 0)!.focus();
    }
    event.preventDefault();
    event.stopPropagation();
  }
}
