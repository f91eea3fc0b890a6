/*
 * Lists the chain-wide menu as plain links, a heading for a category and below it its products.
 * SitemapBase requests the menu and keeps globalMenu in step with the state. The list is worked
 * out from it at each rendering, so it fills by itself once the menu arrives.
 */
import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { categoriesWithProducts } from '../../core/models/menu/listed-categories';
import { SitemapBase } from './sitemap-base';

/** Every address of the chain-wide menu, for search engines and for guests who like lists. */
@Component({
  selector: 'app-sitemap',
  imports: [IonContent, RouterLink],
  template: `
    <ion-content>
      <div class="page">
        <h1>Sitemap</h1>
        @for (category of categories; track category.slug) {
          <h2>
            <a [routerLink]="['/menu', category.slug]">{{ category.name }}</a>
          </h2>
          <ul>
            @for (product of category.products; track product.id) {
              <li>
                <a [routerLink]="['/menu', category.slug, product.slug]">{{ product.name }}</a>
              </li>
            }
          </ul>
        }
      </div>
    </ion-content>
  `,
  styles: `
    .page {
      padding-block: 36px;
    }

    h2 {
      margin: 32px 0 12px;
    }

    li {
      padding: 6px 0;
    }
  `,
})
export class SitemapComponent extends SitemapBase {
  get categories() {
    // Hidden categories are left out together with their products, so neither gets a link here.
    return categoriesWithProducts(this.globalMenu?.categories).filter((category) => !category.hiddenCategory());
  }
}
