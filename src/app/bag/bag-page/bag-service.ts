import { Injectable, type Type, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NoticeService } from '../../core/flows/notice-service';
import { BasketProduct } from '../../core/models/basket/basket-product';
import { ModalOptions } from '../../core/models/screens/modal-options';
import type { Product } from '../../core/models/menu/product';
import { ProductService } from '../../core/services/product-service';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { carQuestions } from '../curbside/car-questions';
import type { CurbsideInfoBase } from '../curbside/curbside-info-base';
import { CurbsideInfoComponent } from '../curbside/curbside-info-component';

/** Steps that the bag's parts share. */
@Injectable({ providedIn: 'root' })
export class BagService {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly dialogOpener = inject(DialogOpener);
  private readonly noticeService = inject(NoticeService);
  private readonly router = inject(Router);
  private readonly loggerService = inject(LoggerService).for('BagService');

  /** The product on the selected store's menu; null when it has none. */
  getMenuProduct(item: Product | BasketProduct): Product | null {
    const id = item instanceof BasketProduct ? item.productId : item.id;
    return ProductService.findProductByProperty('id', id, this.appStateSelectors.snapshot.selectedMenu);
  }

  /**
   * Has the order brought to the guest's car and asks about the car; with `show` false the guest comes in for it. Resolves when
   * the dialog has closed. With `goToCheckout`, saved answers lead on to the checkout.
   */
  async openCurbsideModal(
    show: boolean,
    goToCheckout = false,
    component: Type<CurbsideInfoBase> = CurbsideInfoComponent,
    options = new ModalOptions(),
  ): Promise<void> {
    if (!show) return this.setToPickup();
    if (!this.appStateSelectors.snapshot.basket?.isCurbside()) {
      try {
        await this.appStateActions.makeCurbside();
      } catch (failure) {
        return this.showErrorGeneric(failureMessage(failure)); // nobody would come out to the car
      }
    }
    this.refreshBasket();
    const { data } = await this.dialogOpener.open(
      {
        component,
        cssClass: 'global-alert',
        htmlAttributes: { 'aria-labelledby': 'curbside-info-title' },
        canDismiss: true,
      },
      options,
    );
    if (data === true && goToCheckout) await this.router.navigateByUrl('/order/checkout');
  }

  /** Has the guest come in for the order, and forgets their car. */
  async setToPickup(): Promise<void> {
    try {
      await this.appStateActions.makePickup();
    } catch (failure) {
      return this.showErrorGeneric(failureMessage(failure));
    }
    this.refreshBasket();
    const { basket } = this.appStateSelectors.snapshot;
    for (const field of carQuestions(basket)) {
      try {
        await this.appStateActions.deleteCustomField(field, String(basket!.id));
      } catch (failure) {
        this.loggerService.error('err deleting custom field... ', failure);
      }
    }
  }

  showError(text: string): void {
    this.showErrorGeneric(text);
  }

  showErrorGeneric(text: string): void {
    this.noticeService.alert(text);
  }

  /** In the background: the guest goes on meanwhile. */
  private refreshBasket(): void {
    this.appStateActions
      .refreshBasket()
      .catch((failure: unknown) => this.loggerService.error('basket not refreshed', failure));
  }
}
