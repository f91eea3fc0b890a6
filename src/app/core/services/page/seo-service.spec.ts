/*
 * Runs the service against the test document's real head, with a catch-all route and a stub that
 * collects the reported views. One page is described from route data, the next from custom data,
 * so the checks show what the second replaces and what outlasts it.
 */
import { TestBed } from '@angular/core/testing';
import { type ActivatedRoute, Router, provideRouter } from '@angular/router';
import { EventStateActions } from '../../state/event-state-actions';
import { SeoService } from './seo-service';

describe('SeoService', () => {
  const views: unknown[] = [];
  const content = (selector: string) => document.head.querySelector(selector)?.getAttribute('content');
  let service: SeoService;

  beforeEach(async () => {
    const pageViewed = (event: object) => views.push({ ...event });
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', children: [] }]),
        { provide: EventStateActions, useValue: { pageViewed } },
      ],
    });
    service = TestBed.inject(SeoService);
    // The canonical link must lose the query and fragment, while the reported views keep them.
    await TestBed.inject(Router).navigateByUrl('/menu/burgers?x=1#top');
  });

  it('describes one page after the other and reports each view', () => {
    const data = { title: 'Bag | Tarvo’s', metatags: { robots: 'noindex', author: 'Tarvo’s' } };
    service.addSeoData({ snapshot: { data } } as unknown as ActivatedRoute);
    expect([document.title, content('[name=robots]')]).toEqual(['Bag | Tarvo’s', 'noindex']);

    // `robots` is left out here and becomes an empty tag, so the first page's "noindex" doesn't
    // carry over.
    service.setCustomMetaData({ title: 'Burgers', description: 'All burgers', keywords: 'beef' });
    expect([document.title, content('[name=description]'), content('[name=robots]')]).toEqual([
      'Burgers',
      'All burgers',
      '',
    ]);
    // Only description, keywords and robots are removed between pages; other tags stay.
    expect(content('[name=author]')).toBe('Tarvo’s');
    expect(document.querySelectorAll('link[rel=canonical]')).toHaveLength(1);
    expect(document.querySelector<HTMLLinkElement>('link[rel=canonical]')!.href).toBe(
      `${location.origin}/menu/burgers`,
    );
    expect(document.querySelectorAll('#page-loaded')).toHaveLength(1);

    // A route without a snapshot returns early, so the views stay at two.
    service.addSeoData({} as ActivatedRoute);
    expect(views).toEqual([
      { url: '/menu/burgers?x=1#top', title: 'Bag | Tarvo’s' },
      { url: '/menu/burgers?x=1#top', title: 'Burgers' },
    ]);
  });
});
