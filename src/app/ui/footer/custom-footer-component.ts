import { Component } from '@angular/core';
import { SiteLinks } from '../site-links/site-links';
import { FooterBase } from './footer-base';
import { FooterViewComponent } from './footer-view-component';

/** The site footer, last in a page's scrolling content. What it shows is fetched when the guest gets near it. */
@Component({
  selector: 'app-custom-footer',
  imports: [FooterViewComponent],
  template: `
    @defer (on viewport) {
      <app-footer-view [footer]="this" />
    } @placeholder {
      <div class="ground"></div>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-top: 64px;
      box-shadow: 0 50vh 0 50vh var(--color-off-black); /* its ground goes on to the window's end below a short page */
    }

    .ground {
      height: 520px;
      background: var(--color-off-black);
    }
  `,
})
export class CustomFooterComponent extends FooterBase {
  readonly links = new SiteLinks();
}
