import { Directive, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import type { Product } from '../../core/models/product';
import { ProductClickedEvent } from '../../core/models/product-clicked-event';
import type { Restaurant } from '../../core/models/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LoggerService } from '../../core/util/logger-service';

/** A product as a tile that leads to its page. */
@Directive()
export abstract class ProductCardBase {
  protected readonly router = inject(Router);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly logger = inject(LoggerService).for('ProductCardBase');

  @Input({ required: true }) product!: Product;
  /** Parts of the address of the product's page. */
  @Input({ required: true }) link: (string | null | undefined)[] = [];
  /** Put in front of the menu's image files. */
  @Input() imagePath: string | undefined;
  @Input() location: Restaurant | null = null;
  /** The tile is a suggestion on the bag page. */
  @Input() crosssell = false;
  /** The list that the tile stands in, for analytics. */
  @Input() context: string | undefined = '';
  @Input() listIndex: number | null = null;
  /** For tiles that don't make a label of their own. */
  @Input() ariaLabel = '';

  get address(): string {
    return `/${this.link.join('/').replace(/^\/+/, '')}`;
  }

  getProductImage(mobile = false): string | undefined {
    const { categorymobileimagefilename, imagefilename } = this.product;
    const file = (mobile && categorymobileimagefilename) || imagefilename;
    return file ? `${this.imagePath ?? ''}${file}` : settingsStore.emptyProductImage;
  }

  /** Reports the click and opens the product. */
  productClick(): void {
    const { product, context: list, listIndex: position } = this;
    this.eventStateActions.productClicked(new ProductClickedEvent({ categoryProduct: product, list, position }));
    this.eventStateActions.context(list ?? '');
    void this.openProduct();
  }

  /** The product page then counts the product as a suggestion that was followed. */
  async openProduct(): Promise<void> {
    if (this.product.openProductInModal()) return; // such products have no page, and their dialog is no longer offered
    const suggested = this.crosssell ? '?isupsell=true' : '';
    try {
      await this.router.navigateByUrl(this.address + suggested);
    } catch (failure) {
      this.logger.error('error - ', failure);
    }
  }
}
