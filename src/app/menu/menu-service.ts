import { DOCUMENT, Injectable, type Type, inject } from '@angular/core';
import type { Category } from '../core/models/menu/category';
import type { Menu } from '../core/models/menu/menu';
import type { ModalOptions } from '../core/models/screens/modal-options';
import type { Product } from '../core/models/menu/product';
import type { Restaurant } from '../core/models/stores/restaurant';
import { settingsStore } from '../core/settings/settings-store';
import { DialogOpener } from '../ui/dialog/dialog-opener';

const SCHEMA_ID = 'menu_schema';

/** What concerns a menu as a whole, whichever page shows it. */
@Injectable({ providedIn: 'root' })
export class MenuService {
  private readonly document = inject(DOCUMENT);
  private readonly dialogOpener = inject(DialogOpener);

  /** Shows a product page over the menu. */
  async openProductModal(
    store: Restaurant,
    menu: Menu,
    product: Product,
    component?: Type<unknown>,
    options?: ModalOptions,
  ): Promise<void> {
    if (!component) return;
    await this.dialogOpener.open(
      {
        component,
        cssClass: 'time-modal',
        componentProps: {
          modalView: true,
          selectedLocation: store,
          categoryProduct: product,
          selectedMenu: menu,
          selectedCategory: product.category,
        },
      },
      options,
    );
  }

  /** A few suggestions: three products from the category, or from each of four categories of the menu. */
  getRandomizedProducts(menu: Menu, category?: Category | null): Product[] {
    return (category ? [category] : draw(menu.categories, 4)).flatMap(someProducts);
  }

  /** Describes the store's menu to search engines. The first description stays for the life of the page. */
  async setMenuSchema(store: Restaurant, menu: Menu): Promise<void> {
    if (!settingsStore.menuSchema) return;
    const { getDefaultMenuSeoSchema } = await import('./menu-schema');
    this.loadMenuSchemaToDOM(getDefaultMenuSeoSchema(store, menu));
  }

  loadMenuSchemaToDOM(schema: object | null): void {
    if (!settingsStore.menuSchema || !schema || this.document.getElementById(SCHEMA_ID)) return;
    const script = this.document.createElement('script');
    script.type = 'application/ld+json';
    script.id = SCHEMA_ID;
    script.textContent = JSON.stringify(schema);
    this.document.head.appendChild(script);
  }
}

function someProducts({ categories, products }: Category): Product[] {
  return categories?.length ? categories.flatMap(someProducts) : draw(products ?? [], 3);
}

/** Up to so many entries of the list, each one once, in random order. */
function draw<T>(list: T[], count: number): T[] {
  const left = [...list];
  return Array.from(
    { length: Math.min(count, list.length) },
    () => left.splice(Math.floor(Math.random() * left.length), 1)[0],
  );
}
