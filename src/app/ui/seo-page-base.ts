/*
 * Hands the page's route to the SEO service whenever Ionic is about to show the page, so returning
 * to a page kept in the stack sets its data again.
 */
import { Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { SeoService } from '../core/services/page/seo-service';
import { environment } from '../core/settings/environment';

/** A page whose route says its title and meta tags. */
@Directive()
export abstract class SeoPageBase {
  protected readonly seoService = inject(SeoService);
  protected readonly route = inject(ActivatedRoute);
  protected readonly environment = environment;

  ionViewWillEnter(): void {
    this.seoService.addSeoData(this.route);
  }
}
