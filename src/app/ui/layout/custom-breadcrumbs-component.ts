/*
 * Builds a breadcrumb trail by walking the tree of activated routes from the root down through the
 * primary outlet, gathering the address on the way. The walk runs once, when the component starts,
 * and reads snapshots: a later navigation that keeps the same instance leaves the trail as it was.
 * The template links the crumbs before the last one and marks the last as the current page.
 */
import { Component, type OnInit, inject } from '@angular/core';
import { ActivatedRoute, type Params, PRIMARY_OUTLET, RouterLink } from '@angular/router';

export interface Breadcrumb {
  label: string;
  params: Params;
  url: string;
}

/** The way to this page, from the routes that have a "breadcrumb" in their data. */
@Component({
  selector: 'app-custom-breadcrumbs',
  imports: [RouterLink],
  template: `
    @if (breadcrumbs.length) {
      <nav class="c-breadcrumbs" aria-label="Breadcrumb">
        @for (crumb of breadcrumbs; track crumb.url) {
          @if ($last) {
            <span class="c-breadcrumbs__item--active" aria-current="page">{{ crumb.label }}</span>
          } @else {
            <span class="c-breadcrumbs__item">
              <a [routerLink]="crumb.url" [queryParams]="crumb.params">{{ crumb.label }}</a> /
            </span>
          }
        }
      </nav>
    }
  `,
  styles: `
    .c-breadcrumbs {
      display: flex;
      flex-wrap: wrap;
      gap: 7px;
      color: var(--color-gray-600);
      font-size: var(--text-p3);
      font-weight: 600;
    }

    a {
      text-underline-offset: 3px;
    }
  `,
})
export class CustomBreadcrumbsComponent implements OnInit {
  breadcrumbs: Breadcrumb[] = [];

  private readonly route = inject(ActivatedRoute);

  ngOnInit(): void {
    this.breadcrumbs = this.getBreadcrumbs(this.route.root);
  }

  getBreadcrumbs(route: ActivatedRoute, address = '', crumbs: Breadcrumb[] = []): Breadcrumb[] {
    if (!route.children.length) return crumbs;
    const page = route.children.find((child) => child.outlet === PRIMARY_OUTLET);
    if (!page) return [];
    const { routeConfig, url: segments, params } = page.snapshot;
    // The route's own data: what it inherits from its parents would repeat their crumb.
    const label: unknown = routeConfig?.data?.['breadcrumb'];
    if (label === undefined) return this.getBreadcrumbs(page, address, crumbs);
    // For /menu/burgers/7 the first named route gives /menu; the next adds its two segments,
    // burgers and 7, to that.
    const url = `${address}/${segments.map(({ path }) => path).join('/')}`;
    // An empty label still lengthens the address for the crumbs below it, but adds no crumb.
    return this.getBreadcrumbs(page, url, label ? [...crumbs, { label: String(label), params, url }] : crumbs);
  }
}
