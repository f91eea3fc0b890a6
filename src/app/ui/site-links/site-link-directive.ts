import { Directive, EventEmitter, Input, Output } from '@angular/core';

/** Where a link leads, whether in a tab of its own, and how it is read aloud. */
export interface SiteLink {
  href?: string;
  target: '_self' | '_blank';
  label: string;
}

@Directive({
  selector: 'a[siteLink]',
  host: {
    '[href]': 'siteLink.href',
    '[target]': 'siteLink.target',
    '[attr.rel]': "siteLink.target === '_blank' ? 'noopener noreferrer' : null",
    '[attr.aria-label]': 'siteLink.label',
    '(click)': 'clicked($event)',
  },
})
export class SiteLinkDirective {
  @Input({ required: true }) siteLink!: SiteLink;
  /** Takes the place of the browser's own way there, but for clicks with a modifier key: those ask for a tab or a window. */
  @Output() readonly follow = new EventEmitter<void>();

  protected clicked(event: MouseEvent): void {
    if (!this.follow.observed || event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    this.follow.emit();
  }
}
