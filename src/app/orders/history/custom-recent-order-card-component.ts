/*
 * Shows a recent order as a card that can be folded, on top of RecentOrderCardBase. The getters
 * work out from the order what the card displays: its tag, its handoff, the lines in view and the
 * number left out. For ordering again, createBasketFromOrder lets the base make the bag, then
 * brings the handoff mode into line and reports catering orders. Failures end in OrderCardService.
 */
import { Component, ElementRef, Input, type OnChanges, type SimpleChanges, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { timer } from 'rxjs';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { DeliveryAddress } from '../../core/models/places/delivery-address';
import { AddMethod } from '../../core/models/enumerations';
import type { Order } from '../../core/models/orders/order';
import { STATUS_CANCELED, STATUS_PREPPING, STATUS_READY } from '../../core/models/orders/order-status';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { addressText } from '../../core/util/addresses/address-text';
import { onCateringSite } from '../../core/util/addresses/catering-site';
import { PhonePipe } from '../../core/util/forms/phone-pipe';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { isChangeable, isOver } from '../confirmation/order-stages';
import { cateringItems } from './catering-reorder';
import { CustomCurbsideNotificationsComponent } from './custom-curbside-notifications-component';
import { OrderCardService } from './order-card-service';
import { OrderCostsComponent } from './order-costs-component';
import { OrderLinesComponent } from './order-lines-component';
import { RecentOrderCardBase } from './recent-order-card-base';

/** Lines that show while the card is folded. */
const FEW = 3;

/**
 * Looked up by the order's deliverymode. Modes may share an entry's look: delivery and dispatch
 * are shown alike, while pickup and curbside have the same icon but different texts.
 */
const HANDOFFS: Record<string, [icon: string, text: string]> = {
  dinein: ['dine-in-16', 'dinein'],
  delivery: ['delivery-16', 'delivery'],
  dispatch: ['delivery-16', 'delivery'],
  pickup: ['carry-out-16', 'pickup'],
  curbside: ['carry-out-16', 'curbside'],
  drivethru: ['drive-thru-16', 'drivethru'],
};

/**
 * The keys are the status constants themselves, so a status is found only in exactly that spelling
 * and case.
 */
const STATUS_TAGS: Record<string, [look: string, text: string]> = {
  [STATUS_READY]: ['tag--gray', 'Order.Completed'],
  [STATUS_PREPPING]: ['tag--primary', 'Order.in_progress'],
  [STATUS_CANCELED]: ['tag--gray', 'Order.Canceled'],
};

@Component({
  selector: 'app-custom-recent-order-card',
  imports: [
    BusyDirective,
    CustomCurbsideNotificationsComponent,
    OrderCostsComponent,
    OrderLinesComponent,
    PhonePipe,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-recent-order-card-component.html',
  styleUrl: './order-card.scss',
})
export class CustomRecentOrderCardComponent extends RecentOrderCardBase implements OnChanges {
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly orderCardService = inject(OrderCardService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** `oloid` of the order that the page was opened for: that one stands open and in view. */
  @Input() targetOloId = '';

  expandDetails = false;
  protected readonly addressText = addressText;
  readonly isCateringMenu = onCateringSite();

  /**
   * Acts only when targetOloId itself has changed. Otherwise an update of any other input would
   * unfold a card that the guest has folded again.
   */
  ngOnChanges({ targetOloId }: SimpleChanges): void {
    if (!targetOloId || !this.targetOloId || this.order?.oloid !== this.targetOloId) return;
    // Set right away and not in the timer, so the card has its full height by the time it is
    // scrolled to the centre.
    this.expandDetails = true;
    // once the list has its place
    this.subscriptions.add(timer(600).subscribe(() => this.host.scrollIntoView({ block: 'center' })));
  }

  override favoriteThisOrder(order: Order): Promise<string | false> {
    return this.orderCardService.nameFavorite(order);
  }

  override async createBasketFromOrder(order: Order): Promise<boolean> {
    // False means there is no new bag; setting a mode or sending a report would then concern the
    // former one.
    if (!(await super.createBasketFromOrder(order))) return false;
    // Read only after the base has finished, as a snapshot taken before could still hold the
    // former bag.
    const { basket } = this.appStateSelectors.snapshot;
    // A delivery gets its mode together with its address.
    if (order.deliverymode && !order.isDelivery() && basket?.getDeliveryMode() !== order.deliverymode) {
      // Not awaited, so the result of the reorder doesn't depend on it. A past pickup order whose
      // new bag says curbside sends 'pickup'; when both say pickup, nothing is sent.
      this.appStateActions.setDeliveryMode(order.deliverymode).catch(() => null); // the bag's own checks ask for one
    }
    if (this.isCateringMenu) this.orderCardService.reportCateringReorder(this.selectedLocation, AddMethod.REORDER);
    return true;
  }

  override async processCreateBasketError(failure: unknown): Promise<void> {
    await this.createBasketError(failure, this.order!);
  }

  createBasketError(failure: unknown, order: Order): Promise<void> {
    // Uses the restaurant of the order, not the selected one, so the way to the menu leads back to
    // where the food came from.
    return this.orderCardService.tellReorderFailed(failure, order, order.restaurant);
  }

  buildItemsArrayCatering(lines: BasketProduct[]): Record<string, unknown>[] {
    return cateringItems(lines, this.appStateSelectors.snapshot.basket?.vendorid);
  }

  launchBrowser(address: string): void {
    void this.browserLauncherService.launchBrowser(address);
  }

  /** The order's own page, where it is followed. */
  routeToConfirmationPage(order: Order): void {
    // The page is given id, whereas targetOloId is compared with oloid; the two can't be swapped.
    void this.router.navigate(['/order/confirmation'], { queryParams: { selectedorder: order.id } });
  }

  /**
   * The table's type promises an entry for every key, but a mode that isn't listed gives
   * undefined. The return type says so, and the template has to allow for it.
   */
  protected get handoff(): [icon: string, text: string] | undefined {
    return HANDOFFS[this.order?.deliverymode ?? ''];
  }

  /** Words of ours for the usual states, the ordering service's own for the others. */
  protected get statusTag(): [look: string, text: string] {
    const status = this.order?.status ?? '';
    return STATUS_TAGS[status] ?? ['tag--white', status];
  }

  /** A canceled one, too: its own page sends the guest here for that. */
  protected get canOrderAgain(): boolean {
    // An order that isn't over qualifies only when its timemode is 'asap'; with any other timemode
    // it must be over first.
    return isOver(this.order?.status) || this.order?.timemode === 'asap';
  }

  protected get isChangeable(): boolean {
    return isChangeable(this.order);
  }

  protected get shownLines(): BasketProduct[] {
    return this.expandDetails ? this.food : this.food.slice(0, FEW);
  }

  /**
   * Measured against shownLines, so it follows the folding by itself. With five lines of food, a
   * folded card hides 5 - 3 = 2 and an open one 0; with two lines, slice returns both and the
   * count is 0 either way.
   */
  protected get hiddenCount(): number {
    return this.food.length - this.shownLines.length;
  }

  /** Without utensils, as in the bag. */
  private get food(): BasketProduct[] {
    // Filtering comes before the cut to FEW, so hidden lines neither take up a place in the folded
    // card nor add to hiddenCount. A missing order gives an empty list.
    return (this.order?.products ?? []).filter((line) => !this.hiddenProduct(line));
  }

  protected mapOf(address: DeliveryAddress): string {
    // The building is blanked in a copy, which leaves the order's address as it was.
    const place = addressText({ ...address, building: null });
    // A non-breaking space would be encoded as %C2%A0, so it is made a plain space first, which
    // gives %20.
    return `https://www.google.com/maps/search/?api=1&query=${encodeURIComponent(place.replace('\u00a0', ' '))}`;
  }
}
