import { Directive, Input } from '@angular/core';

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
  },
})
export class SiteLinkDirective {
  @Input({ required: true }) siteLink!: SiteLink;
}
