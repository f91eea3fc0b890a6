/*
 * Shows a saved address with its order buttons, and words their spoken labels so that they name
 * the address. The base holds the address and emits the guest's choice, while the catering path
 * runs here: it looks up stores for the address, takes the first and opens its catering menu in
 * the browser. A flag keeps a second lookup from starting while one is under way.
 */
import { Component, Input, inject } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { NoticeService } from '../../core/flows/notice-service';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { townText } from '../../core/util/addresses/address-text';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { cateringMenuAddress } from '../store-page/catering-order';
import { AddressCardBase } from './address-card-base';

/** A saved address, with the orders that can be delivered there. */
@Component({
  selector: 'app-custom-delivery-address-card',
  imports: [SvgIconComponent, TranslatePipe],
  templateUrl: './custom-delivery-address-card-component.html',
  styleUrl: './custom-delivery-address-card-component.scss',
})
export class CustomDeliveryAddressCardComponent extends AddressCardBase {
  private readonly appStateActions = inject(AppStateActions);
  private readonly noticeService = inject(NoticeService);
  private readonly translateService = inject(TranslateService);
  private readonly nativeShellService = inject(NativeShellService);

  /** The card stands in the flyout of the chain-wide menu. */
  @Input() isGlobalMenu = false;
  @Input() isCateringMenu = false;

  protected readonly townText = townText;
  private lookingForStore = false;

  /**
   * Gives street, town and building in that order, leaving out blank parts so that no stray comma
   * remains. A building of 0 is kept, since only null and undefined count as none: '9 Elm ',
   * 'Ames, IA 50010' and '007' give '9 Elm, Ames, IA 50010, 007'.
   */
  savedAddressLineForAria(): string {
    if (!this.address) return '';
    const { streetaddress, building } = this.address;
    const parts = [streetaddress?.trim(), townText(this.address), building == null ? '' : String(building).trim()];
    return parts.filter(Boolean).join(', ');
  }

  cateringCtaAriaLabel(): string {
    return this.label('aria_catering_order', 'Order.catering_order_now');
  }

  startOrderCtaAriaLabel(): string {
    return this.label('aria_start_order', 'Common.Labels.Start_Order');
  }

  orderNowCtaAriaLabel(): string {
    return this.label('aria_order_now', 'Order.order_now');
  }

  /** The catering menu of the store nearest to the address. Nothing opens when there is none. */
  async navigateToCatering(): Promise<void> {
    const { address } = this;
    if (!address?.streetaddress || this.lookingForStore) return;
    // Set before the first await, so that a second tap finds it and returns.
    this.lookingForStore = true;
    try {
      const { payload: stores } = await this.appStateActions.getLocationsByAddress(address.toGeocodeQuery());
      if (stores?.[0]) this.launchBrowser(cateringMenuAddress(stores[0]));
    } catch {
      this.noticeService.somethingWrong(this.translateService.instant('Location.lookup_failed'));
    } finally {
      // Also reached after a failed lookup, so that the guest can try again.
      this.lookingForStore = false;
    }
  }

  launchBrowser(address: string): void {
    void this.nativeShellService.launchBrowser(address);
  }

  /**
   * Without an address the button's plain text is used, as the longer text is given the address to
   * fill in.
   */
  private label(key: string, plainKey: string): string {
    const address = this.savedAddressLineForAria();
    if (!address) return this.translateService.instant(plainKey);
    return this.translateService.instant(`Location.delivery_address_card.${key}`, { address });
  }
}
