import type { Category } from '../../core/models/menu/category';
import type { Menu } from '../../core/models/menu/menu';
import type { Product } from '../../core/models/menu/product';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import { stageColor } from '../../core/models/menu/listed-categories';

/** A category as the menu screen shows it: an entry of the category bar and a list of tiles. */
export interface MenuSection {
  category: Category;
  slug: string;
  /** Absent in the bar for categories that are known by their picture alone. */
  label: string | null;
  image: string;
  /** The colour behind its food. */
  stage: string;
  tiles: MenuTile[];
}

export interface MenuTile {
  product: Product;
  link: string[];
  disabled: boolean;
}

interface Ways {
  isCateringMenu: boolean;
  link(category: Category, product: Product): string[];
  isDisabled?(product: Product): boolean;
}

export function menuSections(categories: Category[], menu: Menu, ways: Ways): MenuSection[] {
  return categories.map((category) => ({
    category,
    slug: category.slug ?? '',
    label: isServiceWare(category) ? null : (category.name ?? ''),
    image: getCatImg(category, menu, ways.isCateringMenu),
    stage: stageColor(category, menu),
    tiles: (category.products ?? []).map((product) => ({
      product,
      link: ways.link(category, product),
      disabled: ways.isDisabled?.(product) ?? false,
    })),
  }));
}

/** Known by its picture alone, such as cutlery. */
export function isServiceWare(category: Category): boolean {
  return hasMetadata(category.metadata, 'display', 'hidden');
}

export function getCatImg(category: Category, menu: Menu, isCateringMenu: boolean): string {
  const file = isCateringMenu ? category.images?.[0]?.filename : category.imagefilename;
  return menu.imagepath && file ? `${menu.imagepath}${file}` : '/assets/images/blank-product.png';
}
