/*
 * Keeps a bag in step with a set of check boxes, where a fallback product stands in when none is
 * ticked. Each bag from the state is stored, turned into entries by `load` and put on screen by
 * `show`, which may add the fallback once through `settle`. A click goes through `change` to
 * `toggle`, which removes and adds lines; the changed bag then comes back along the first path.
 * Decisions are taken from the stored `basket`, not from the check box.
 */
import {
  ChangeDetectorRef,
  Component,
  EventEmitter,
  Input,
  type OnDestroy,
  type OnInit,
  Output,
  inject,
} from '@angular/core';
import { type Observable, type Subscription, catchError, filter, from, of, switchMap } from 'rxjs';
import type { Basket } from '../../core/models/basket/basket';
import type { Category } from '../../core/models/menu/category';
import { linesKnown } from '../../core/models/basket/lines-known';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import type { Product } from '../../core/models/menu/product';
import { ProductService } from '../../core/services/product-service';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import type { ProductForm } from '../form/product-form';
import { ProductFormService } from '../form/product-form-service';

/**
 * The product is the category's own object and stays the same from load to load, while the form is
 * requested again each time.
 */
interface Entry {
  categoryProduct: Product;
  productForm: ProductForm;
}

/**
 * Check boxes for the products of a category that stand against a fallback, such as cutlery against going without: one of
 * them is always in the bag.
 */
@Component({
  selector: 'app-custom-product-category',
  imports: [SvgIconComponent],
  template: `
    <div class="c-product-category">
      @for (entry of products; track entry.categoryProduct.id) {
        <label class="check checkbox-wrapper">
          <input
            #box
            type="checkbox"
            class="sr-only"
            [checked]="!!entry.productForm.basketProduct"
            [attr.aria-label]="entry.categoryProduct.description ? null : entry.categoryProduct.name"
            (change)="change(entry, box)"
          />
          <span><svg type="32-checkmark"></svg></span>
          @if (entry.categoryProduct.description; as description) {
            <em class="checkbox-wrapper__label-text">{{ description }}</em>
          }
        </label>
      }
    </div>
  `,
  styles: 'em { font-style: normal; }',
})
export class CustomProductCategoryComponent implements OnInit, OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly productService = inject(ProductService);
  private readonly productFormService = inject(ProductFormService);
  private readonly cd = inject(ChangeDetectorRef);

  @Input() category?: Category;
  /** Each change of the bag that the guest's click starts. */
  @Output() readonly action = new EventEmitter<Promise<unknown>>();

  products: Entry[] = [];
  /** Stands for going without. */
  goingGreenProduct?: Entry;
  basket: Basket | null = null;
  /**
   * Holds the fallback and the unavailable products too, so that `release` reaches their forms as
   * well.
   */
  private entries: Entry[] = [];
  private subscription?: Subscription;
  private hasSettled = false;
  private isChanging = false;

  /**
   * Runs once, so `category` has to be set before the first change detection; without it nothing
   * is ever loaded.
   */
  ngOnInit(): void {
    if (!this.category) return;
    this.subscription = this.appStateSelectors.basket
      .pipe(
        filter((basket) => !!basket),
        switchMap((basket) => {
          // Stored before the entries load, so that a running `toggle` already checks against the
          // new bag. A newer bag makes `switchMap` drop the result of a load still under way.
          this.basket = basket;
          return this.load(basket);
        }),
      )
      .subscribe((entries) => this.show(entries));
  }

  ngOnDestroy(): void {
    this.subscription?.unsubscribe();
    this.release();
  }

  /** Swaps the product against the fallback, or the other way round. Clicks while that runs don't count. */
  async toggle(entry: Entry): Promise<void> {
    if (this.isChanging) return;
    this.isChanging = true;
    // Held for the whole swap, because `show` may replace `goingGreenProduct` while the requests
    // run.
    const fallback = this.goingGreenProduct;
    try {
      if (this.isInBag(entry)) {
        await this.remove(entry);
        // Compared by product, since a reload in the meantime replaces the entry objects. With two
        // lines of one product in the bag, both are gone by now, and the fallback is added unless
        // another product remains.
        const hasOther = this.products.some(
          (other) => other.categoryProduct !== entry.categoryProduct && this.isInBag(other),
        );
        if (fallback && !hasOther && !this.isInBag(fallback)) await this.reported(fallback.productForm.addToBag(false));
      } else {
        // If this removal fails, the error skips the adding, so the product does not end up next
        // to the fallback.
        if (fallback) await this.remove(fallback);
        if (!this.isInBag(entry)) await this.reported(entry.productForm.addToBag(false));
      }
    } finally {
      this.isChanging = false;
    }
  }

  /** The box shows what the bag holds, also when the bag has not changed. */
  protected async change(entry: Entry, box: HTMLInputElement): Promise<void> {
    await this.toggle(entry).catch(() => {
      // the failure is in the state and with whoever follows `action`
    });
    // The click has already flipped the box, and Angular writes `[checked]` only when the bound
    // value changes. After a failed or ignored click that value is the same as before, so the box
    // is set by hand.
    box.checked = this.isInBag(entry);
  }

  /**
   * The products load side by side but keep the category's order. One failure empties the whole
   * list; it is caught in here because an error in the outer stream would end the subscription to
   * the bag.
   */
  private load(basket: Basket): Observable<Entry[]> {
    const loading = (this.category?.products ?? []).map(async (categoryProduct) => {
      const groups = await this.appStateActions.getModifiers(basket.restaurant!, categoryProduct, false);
      const line = this.productService.findProductInBasket(categoryProduct, basket) ?? null;
      return { categoryProduct, productForm: this.productFormService.productForm(categoryProduct, groups, true, line) };
    });
    return from(Promise.all(loading)).pipe(catchError(() => of([]))); // the next change of the bag asks again
  }

  private show(entries: Entry[]): void {
    const mode = this.basket!.deliverymode;
    // Has to come before the new entries are stored, as it walks through the old ones.
    this.release();
    this.entries = entries;
    this.goingGreenProduct = entries.find(({ categoryProduct }) => isFallback(categoryProduct));
    // A product that is unavailable for the bag's delivery mode gets no box, and `toggle` and
    // `settle` don't count it either. Without a mode none is left out.
    this.products = entries.filter(
      ({ categoryProduct }) =>
        !isFallback(categoryProduct) && !(mode && categoryProduct.unavailablehandoffmodes?.includes(mode)),
    );
    this.cd.markForCheck();
    void this.settle();
  }

  /** Once, when the bag opens without any of the products. */
  private async settle(): Promise<void> {
    const { basket, goingGreenProduct: fallback } = this;
    // A bag that is not ready leaves the flag unset, so the next `show` tries again.
    if (this.hasSettled || !this.products.length || !basket || !linesKnown(basket)) return;
    // Set before the request, since the added line changes the bag and leads back here. It is also
    // set when nothing needs adding, so a bag emptied later is not filled up again.
    this.hasSettled = true;
    if (!fallback || [fallback, ...this.products].some((entry) => this.isInBag(entry))) return;
    // Not passed through `reported`, because no click started it and `action` is for those.
    await fallback.productForm.addToBag().catch(() => {
      // nobody asked for it; the guest can still make the choice
    });
  }

  /** One by one: each answer is the whole bag. */
  private async remove(entry: Entry): Promise<void> {
    // The lines are looked up once, before the first request, although `basket` may be replaced
    // during the loop.
    for (const line of this.productService.findProductInstancesInBasket(entry.categoryProduct, this.basket!)) {
      await this.reported(this.appStateActions.deleteFromBasket(line, true));
    }
  }

  /**
   * Emits the promise while it is still running, so that the host can follow it; a failure reaches
   * both the host and the caller.
   */
  private reported<T>(change: Promise<T>): Promise<T> {
    this.action.emit(change);
    return change;
  }

  private isInBag({ categoryProduct }: Entry): boolean {
    return !!this.productService.findProductInBasket(categoryProduct, this.basket!);
  }

  private release(): void {
    this.entries.forEach(({ productForm }) => productForm.killSubs());
  }
}

/**
 * The fallback is recognised by its metadata, not by its name or id.
 */
function isFallback(product: Product): boolean {
  return hasMetadata(product.metadata, 'type', 'unknown');
}
