import { Directive, ElementRef, Input, type OnChanges, SecurityContext, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';

/** "tel:", "https:", "//host" and the like lead out of the app; browsers take a backslash for a slash. */
const LEADS_OUTSIDE = /^\s*([a-z][a-z\d+.-]*:|[\\/]{2})/i;

/** Writes managed content into its element: without scripts, and with links that stay inside the app where they can. */
@Directive({ selector: '[cmsData]', host: { '(click)': 'follow($event)' } })
export class CmsDataDirective implements OnChanges {
  /** A text with markup, or a list with that one text. */
  @Input({ required: true }) cmsData: string | string[] | null | undefined;

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly sanitizer = inject(DomSanitizer);
  private readonly router = inject(Router);
  private readonly modalController = inject(ModalController);

  ngOnChanges(): void {
    const markup = Array.isArray(this.cmsData) ? this.cmsData[0] : this.cmsData;
    this.host.innerHTML = this.sanitizer.sanitize(SecurityContext.HTML, markup ?? '') ?? '';
    for (const link of this.host.querySelectorAll<HTMLAnchorElement>('a[target=_blank]'))
      link.rel = 'noopener noreferrer';
  }

  protected follow(event: MouseEvent): void {
    const link = (event.target as Element).closest('a');
    const address = link?.getAttribute('href');
    if (!address || LEADS_OUTSIDE.test(address) || event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    this.modalController.dismiss().catch(() => false); // the content may stand on a page, without a modal
    void this.router.navigateByUrl(address);
  }
}
