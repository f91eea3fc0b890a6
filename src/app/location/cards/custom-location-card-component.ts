/*
 * Presents one store with its order button, handoff options and catering link, and reports clicks
 * to the page, the map and the shared state. The button's state is worked out from the store when
 * an input changes, while the drawer's state arrives by subscriptions that the base ends on
 * destroy. Ordering itself is left to the page, which hears of it through the base's `orderNow`.
 * The map and catering handlers need `location` to be set.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, EventEmitter, Input, type OnChanges, type OnInit, Output, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { NativeShellService } from '../../core/flows/native-shell-service';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { MapProviderService } from '../map/map-provider-service';
import { cateringEntry, cateringMenuAddress } from '../store-page/catering-order';
import { LocationCardBase } from './location-card-base';

/** A store in a list: on the finder page, in the flyout of the chain-wide menu, in the choice of a favourite. */
@Component({
  selector: 'app-custom-location-card',
  imports: [NgTemplateOutlet, SvgIconComponent, TranslatePipe],
  templateUrl: './custom-location-card-component.html',
  styleUrl: './custom-location-card-component.scss',
})
export class CustomLocationCardComponent extends LocationCardBase implements OnInit, OnChanges {
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly mapProviderService = inject(MapProviderService);
  private readonly nativeShellService = inject(NativeShellService);

  /** The card stands in the flyout of the chain-wide menu. */
  @Input() isGlobalMenu = false;
  @Input() isCateringMenu = false;
  @Output() readonly fireGtmEvent = new EventEmitter<void>();

  callToActionDisabled = false;
  /** Key of the order button's text. */
  callToActionText = 'Common.Labels.Start_Order';
  protected readonly environment = settingsStore;

  override ngOnInit(): void {
    super.ngOnInit();
    // Writes the same field as the base's own subscription, so whichever source emits last decides
    // it.
    this.subscriptions.add(
      this.localAppStateSelectors.openLocationDrawer.subscribe((open) => (this.locationDrawerIsOpen = open)),
    );
  }

  /**
   * Runs before `ngOnInit` and again whenever a bound input changes, so a new store gets its own
   * button state.
   */
  ngOnChanges(): void {
    this.setCallToActionState();
  }

  /**
   * A lack of online ordering outranks the hours: such a store reads as unavailable even when it
   * is open. With hours from 10:00 to 22:00, 08:00 still lets guests start an order, as the store
   * opens later that day, while 22:30 gives 'Order.closed' and a disabled button. Without a store
   * the last state stays.
   */
  setCallToActionState(): void {
    if (!this.location) return;
    const opens = this.location.isOpenNowOrLaterToday();
    this.callToActionDisabled = !this.location.supportsonlineordering || !opens;
    if (!this.location.supportsonlineordering) this.callToActionText = 'Order.unavailable';
    else this.callToActionText = opens ? 'Common.Labels.Start_Order' : 'Order.closed';
  }

  /** The drawer gives the focus back to this card when it closes. */
  override async openLocationDrawer(store: Restaurant, event?: Event): Promise<void> {
    event?.stopPropagation();
    // Not awaited yet: the base waits for the drawer's store to be set, while the two local
    // changes below happen at once.
    const opened = super.openLocationDrawer(store);
    this.localAppStateActions.setLocationDrawerReturnFocusLocationId(store?.id ?? null);
    this.localAppStateActions.setLocationDrawerState(true);
    await opened;
  }

  /** The click goes on to the card, which selects the store on the map. */
  override orderNowClick(): void {
    // Passes no event, so the base has nothing to stop.
    super.orderNowClick();
  }

  navigateToLocation(): void {
    this.orderNowClick();
    // Comes after the order is emitted, so the page's listener is called before the flyout goes.
    this.localAppStateActions.setShowLocationsFlyout(false);
  }

  fireGtm(): void {
    this.fireGtmEvent.emit();
  }

  onMouseEnter(): void {
    this.mapProviderService.onHoverMarker(this.location!.id!);
  }

  onMouseLeave(): void {
    this.mapProviderService.onLeaveMarker(this.location!.id!);
  }

  onMouseClicked(): void {
    this.onLocationSelected(this.location);
    this.mapProviderService.onSelectedLocationMarker(this.location!.id!);
  }

  navigateToCatering(): void {
    this.launchBrowser(cateringMenuAddress(this.location!));
  }

  cateringEvent(): void {
    this.eventStateActions.genericEvent(cateringEntry('Carry-out - Start Catering Order', this.location!));
  }

  launchBrowser(address: string): void {
    void this.nativeShellService.launchBrowser(address);
  }

  /** What the store offers, with the catering that every store has. */
  protected get handoffs(): { icon: string; text: string }[] {
    const { location: store, layout } = this;
    // A flag counts by its truthiness, so a missing one drops its entry. The result keeps this
    // order: a store with pickup alone gives carry-out, then catering, and in the 'finder-select'
    // layout carry-out only.
    const modes: [offered: unknown, icon: string, text: string][] = [
      [store?.canDeliver(), 'delivery-16', 'delivery_available'],
      [store?.canpickup, 'carry-out-16', 'pickup_available'],
      [store?.supportsdinein, 'dine-in-16', 'dinein_available'],
      [store?.supportsdrivethru, 'drive-thru-16', 'drive_thru_available'],
      [layout !== 'finder-select', 'catering-16', 'catering_available'],
    ];
    return modes
      .filter(([offered]) => offered)
      .map(([, icon, text]) => ({ icon, text: `Order.handoff_options.${text}` }));
  }
}
