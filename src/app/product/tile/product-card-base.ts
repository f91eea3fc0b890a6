import { Directive, EnvironmentInjector, Input, type OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { AddMethod } from '../../core/models/enumerations';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import type { Product } from '../../core/models/menu/product';
import { ProductClickedEvent } from '../../core/models/events/product-clicked-event';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { announce } from '../../core/services/page/announce';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LoggerService } from '../../core/util/logger-service';
import type { ProductForm } from '../form/product-form';

/** A product as a tile that leads to its page or, suggested on the bag page, straight into the bag. */
@Directive()
export abstract class ProductCardBase implements OnInit {
  protected readonly router = inject(Router);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly logger = inject(LoggerService).for('ProductCardBase');
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly translate = inject(TranslateService);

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

  /** Of a suggestion, with the product's default choices. */
  productForm?: ProductForm;
  /** A click adds the product at once. */
  isAddable = false;
  private preparation?: Promise<void>;
  private isAdding = false;

  ngOnInit(): void {
    if (this.crosssell && this.location && this.product?.id) this.preparation = this.prepare();
  }

  get address(): string {
    return `/${this.link.join('/').replace(/^\/+/, '')}`;
  }

  getProductImage(mobile = false): string | undefined {
    const { categorymobileimagefilename, imagefilename } = this.product;
    const file = (mobile && categorymobileimagefilename) || imagefilename;
    return file ? `${this.imagePath ?? ''}${file}` : settingsStore.emptyProductImage;
  }

  /** Reports the click and adds or opens the product. */
  productClick(): void {
    const { product, context: list, listIndex: position } = this;
    this.eventStateActions.productClicked(new ProductClickedEvent({ categoryProduct: product, list, position }));
    this.eventStateActions.context(list ?? '');
    void this.addToBag();
  }

  /** What can't be added as it is, opens; so does what the store refuses, from then on. */
  async addToBag(): Promise<void> {
    await this.preparation;
    if (!this.isAddable) return this.openProduct();
    if (this.isAdding) return;
    this.isAdding = true;
    const adding = this.productForm!.addToBag(false, AddMethod.CROSS_SELL);
    if (!this.router.url.includes('my-bag')) void this.goTo('/order/my-bag');
    try {
      await adding;
      announce(this.translate.instant('Common.Labels.added_to_your_bag', { name: this.product.name }));
    } catch {
      // the product's page is where the guest makes the missing choice
      this.isAddable = false;
      await this.goTo(this.address);
    } finally {
      this.isAdding = false;
    }
  }

  /** The product page then counts the product as a suggestion that was followed. */
  async openProduct(): Promise<void> {
    if (this.product.openProductInModal()) return; // into a dialog that is no longer offered
    await this.goTo(this.address + (this.crosssell ? '?isupsell=true' : ''));
  }

  /** The form is loaded for suggestions only: nobody needs it to look at a menu. */
  private async prepare(): Promise<void> {
    const { product } = this;
    try {
      const { ProductFormService } = await import('../form/product-form-service');
      this.productForm = this.environmentInjector.get(ProductFormService).productForm(product, product.modifiers ?? []);
      const isRefused = hasMetadata(product.metadata, 'auto-add', 'false');
      this.isAddable = !isRefused && (product.canAutoApply() || this.productForm.isAddable());
    } catch (failure) {
      this.logger.error('error - ', failure); // without it, the tile is a link
    }
  }

  private async goTo(address: string): Promise<void> {
    try {
      await this.router.navigateByUrl(address);
    } catch (failure) {
      this.logger.error('error - ', failure);
    }
  }
}
