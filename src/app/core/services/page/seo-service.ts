import { DOCUMENT, Injectable, inject } from '@angular/core';
import { Meta, Title } from '@angular/platform-browser';
import { type ActivatedRoute, NavigationEnd, Router } from '@angular/router';
import { type Subscription, filter } from 'rxjs';
import { PageViewedEvent } from '../../models/events/page-viewed-event';
import { EventStateActions } from '../../state/event-state-actions';

/** What a page says about itself when its route can't: menus, products, stores. */
export interface CustomSeoData {
  title: string;
  description?: string;
  keywords?: string;
  robots?: string;
}

const PAGE_TAGS = ['description', 'keywords', 'robots'];

/** Title, meta tags and canonical address of the page at hand; showing a page also reports its view to analytics. */
@Injectable({ providedIn: 'root' })
export class SeoService {
  private readonly document = inject(DOCUMENT);
  private readonly title = inject(Title);
  private readonly meta = inject(Meta);
  private readonly router = inject(Router);
  private readonly eventStateActions = inject(EventStateActions);

  /** Takes `title` and `metatags` from the data of a route. */
  addSeoData(route: ActivatedRoute, sendPageView = true): void {
    const data = route.snapshot?.data;
    if (!data) return;
    this.describePage(data['title'], data['metatags'] ?? {}, sendPageView);
  }

  setCustomMetaData(data: CustomSeoData, sendPageView = true): void {
    this.setCanonicalTag();
    const { title, description = '', keywords = '', robots = '' } = data;
    this.describePage(title, { description, keywords, robots }, sendPageView);
  }

  /** Keeps the canonical link in step with the navigation, until the subscription ends. */
  setupCanonicalTagListener(): Subscription {
    return this.router.events
      .pipe(filter((event) => event instanceof NavigationEnd))
      .subscribe(() => this.setCanonicalTag());
  }

  /** The page's address without query and fragment, so that search engines count its variants as one page. */
  setCanonicalTag(): void {
    const { head, location } = this.document;
    let link = head.querySelector<HTMLLinkElement>('link[rel="canonical"]');
    if (!link) {
      link = this.document.createElement('link');
      link.rel = 'canonical';
      head.appendChild(link);
    }
    link.href = location.origin + this.router.url.split('?')[0].split('#')[0];
  }

  /** Tells crawlers that the page holds its data; stands once for the whole visit. */
  setPageLoaded(): void {
    if (this.document.getElementById('page-loaded')) return;
    const marker = this.document.createElement('div');
    marker.id = 'page-loaded';
    marker.hidden = true;
    this.document.body.appendChild(marker);
  }

  removeMetaData(): void {
    for (const name of PAGE_TAGS) this.meta.removeTag(`name="${name}"`);
  }

  updateOpenGraphData(): void {
    const { origin, pathname } = this.document.location; // a query may hold a secret, as in the link to a new password
    this.meta.updateTag({ property: 'og:url', content: origin + pathname });
  }

  private describePage(title: string, metatags: Record<string, string>, sendPageView: boolean): void {
    this.title.setTitle(title);
    this.removeMetaData();
    for (const [name, content] of Object.entries(metatags)) this.meta.addTag({ name, content });
    if (sendPageView) this.eventStateActions.pageViewed(new PageViewedEvent({ url: this.router.url, title }));
    this.setPageLoaded();
  }
}
