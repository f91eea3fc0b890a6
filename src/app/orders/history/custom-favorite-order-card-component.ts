/*
 * Shows a saved order as a card, on top of the reorder flow in FavoriteOrderCardBase. A press goes
 * through orderAgain to the base's checkIfBasket, which calls back into the createBasketFromOrder
 * override here. That override reports the reorder on a catering site once the bag is made. A
 * failure travels from the base through processCreateBasketError to OrderCardService, which
 * chooses what the guest is told.
 */
import { Component, ElementRef, Input, type OnChanges, type SimpleChanges, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { timer } from 'rxjs';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { AddMethod } from '../../core/models/enumerations';
import type { FavoriteOrder } from '../../core/models/orders/favorite-order';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { addressText } from '../../core/util/addresses/address-text';
import { onCateringSite } from '../../core/util/addresses/catering-site';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { cateringItems } from './catering-reorder';
import { FavoriteOrderCardBase } from './favorite-order-card-base';
import { OrderCardService } from './order-card-service';
import { OrderLinesComponent } from './order-lines-component';

@Component({
  selector: 'app-custom-favorite-order-card',
  imports: [BusyDirective, OrderLinesComponent, SvgIconComponent, TranslatePipe],
  templateUrl: './custom-favorite-order-card-component.html',
  styleUrl: './order-card.scss',
})
export class CustomFavoriteOrderCardComponent extends FavoriteOrderCardBase implements OnChanges {
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly orderCardService = inject(OrderCardService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Name of the favourite that the page was opened for. */
  @Input() targetFavName = '';

  readonly isCateringMenu = onCateringSite();
  protected readonly addressText = addressText;

  /**
   * Goes on only when targetFavName itself has changed and names this favourite, so updates of
   * other inputs don't scroll the page again. The timer is kept in subscriptions: a card destroyed
   * within the 600 ms no longer scrolls.
   */
  ngOnChanges({ targetFavName }: SimpleChanges): void {
    if (!targetFavName || !this.targetFavName || this.favoriteOrder?.name !== this.targetFavName) return;
    // once the list has its place
    this.subscriptions.add(timer(600).subscribe(() => this.host.scrollIntoView({ block: 'center' })));
  }

  /**
   * The lines passed in aren't used, because the base makes the bag from favoriteOrder.
   */
  async orderAgain(_lines: BasketProduct[]): Promise<void> {
    await this.checkIfBasket();
  }

  override async createBasketFromOrder(): Promise<boolean> {
    // On false the base has already dealt with the failure, so there is nothing more to tell and
    // nothing to report.
    if (!(await super.createBasketFromOrder())) return false;
    // Has to come after the bag is made, since the report reads the basket from the state.
    if (this.isCateringMenu) this.orderCardService.reportCateringReorder(this.selectedLocation, AddMethod.FAVORITES);
    return true;
  }

  override async processCreateBasketError(failure: unknown): Promise<void> {
    await this.createBasketError(failure, this.favoriteOrder!);
  }

  createBasketError(failure: unknown, favorite: FavoriteOrder): Promise<void> {
    // Passes the favourite's own store and not selectedLocation, so that the way to the menu leads
    // to the store it belongs to.
    return this.orderCardService.tellReorderFailed(failure, favorite, this.storeInfo);
  }

  /**
   * Without a basket in the state there is no vendor id, and the items simply go without an
   * affiliation.
   */
  buildItemsArrayCatering(lines: BasketProduct[]): Record<string, unknown>[] {
    return cateringItems(lines, this.appStateSelectors.snapshot.basket?.vendorid);
  }

  launchBrowser(address: string): void {
    void this.browserLauncherService.launchBrowser(address);
  }
}
