import type { Restaurant } from '../../core/models/restaurant';
import { ProductService } from '../../core/services/product-service';

/** Where a store sells what the slug names, a product or a category; its menu when it doesn't. */
export function productAddress(store: Restaurant, slug: string, productService: ProductService): string[] | null {
  if (!store.menu) return null;
  const menu = ['/location', store.slug!, 'menu'];
  const product = ProductService.findProductByProperty('slug', slug, store.menu);
  const holder = product && productService.findProductCategoryById('slug', slug, store.menu);
  if (holder) return [...menu, holder.slug!, product.slug!];
  const category = productService.findCategoryById('slug', slug, store.menu);
  return category ? [...menu, category.slug!] : menu;
}
