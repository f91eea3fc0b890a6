import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { Menu } from '../../core/models/menu/menu';
import type { OptionGroup } from '../../core/models/menu/option-group';
import type { Product } from '../../core/models/menu/product';
import { ProductService } from '../../core/services/product-service';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { EventStateActions } from '../../core/state/event-state-actions';
import { ProductForm } from './product-form';

/** What the form of a product needs of the app. */
export interface ProductFormServices {
  readonly appStateActions: AppStateActions;
  readonly eventStateActions: EventStateActions;
  readonly productService: ProductService;
  readonly translateService: TranslateService;
}

@Injectable({ providedIn: 'root' })
export class ProductFormService {
  private readonly services: ProductFormServices = {
    appStateActions: inject(AppStateActions),
    eventStateActions: inject(EventStateActions),
    productService: inject(ProductService),
    translateService: inject(TranslateService),
  };

  /** A new form that isn't built yet. */
  instance(): ProductForm {
    return new ProductForm(this.services);
  }

  /**
   * A new form of a product. With `subscribe` it keeps each group to its rules whenever the guest changes an option; whoever
   * asks for that releases it with `killSubs`.
   */
  productForm(
    product: Product,
    groups: OptionGroup[] | null | undefined,
    subscribe = false,
    line: BasketProduct | null = null,
    menu: Menu | null = null,
  ): ProductForm {
    const form = this.instance();
    form.productForm(product, groups, subscribe, line, menu);
    return form;
  }
}
