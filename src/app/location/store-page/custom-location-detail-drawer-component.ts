/*
 * Shows one store's details in a panel and moves the keyboard focus into it and back out. Two
 * subscriptions each store one state flag and call updateDrawerOpen, which joins them and acts
 * only when the joined value changes. Opening notes the focused element and moves the focus by
 * timers; closing sends it back to the card's button or to that element. The timers look at
 * drawerOpenCombined when they fire, so a change in the meantime calls them off.
 */
import { Component, type OnChanges, type OnInit, type SimpleChanges, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { showsCatering } from '../../core/util/addresses/catering-site';
import { ModalPanelDirective } from '../../ui/dialog/modal-panel-directive';
import { tabStops } from '../../ui/dialog/top-layer';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { LocationCardBase } from '../cards/location-card-base';
import { CustomBasicLocationHoursAccordionComponent } from '../hours/custom-basic-location-hours-accordion-component';
import { offeredHours } from '../hours/offered-hours';
import { cateringEntry, cateringMenuAddress } from './catering-order';
import { StoreContactComponent, type StoreMode } from './store-contact-component';

/**
 * Serves twice: as the id of the panel whose tab stops are sought, and as the aria-controls value
 * by which a card's button is found. Template and cards have to agree with it.
 */
const PANEL = 'location-details-slideout';

/** The card that opened the drawer may be drawn anew when it closes, so the focus tries to return more than once. */
const RETURN_DELAYS = [0, 50, 150, 300];

/** One store's details, over the finder page. Cards open it by one flag of the state, the map by another. */
@Component({
  selector: 'app-custom-location-detail-drawer',
  imports: [
    CustomBasicLocationHoursAccordionComponent,
    ModalPanelDirective,
    StoreContactComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-location-detail-drawer-component.html',
  styleUrls: ['../side-panel.scss', './custom-location-detail-drawer-component.scss'],
})
export class CustomLocationDetailDrawerComponent extends LocationCardBase implements OnInit, OnChanges {
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly browserLauncherService = inject(BrowserLauncherService);

  openFromQuorva = false;
  openFromLocal = false;
  /**
   * The joined value that was last acted on. It is kept apart from locationDrawerIsOpen, which the
   * base writes as well.
   */
  drawerOpenCombined = false;
  focusedElBeforeOpen: HTMLElement | null = null;
  /** The store takes orders now, or will later today. */
  isLocationOpen = false;
  isCateringMenu = false;
  protected hasHours = false;
  protected readonly environment = settingsStore;
  protected readonly modes: StoreMode[] = ['delivery', 'drive_thru', 'pickup', 'dinein', 'catering'];

  override ngOnInit(): void {
    // Runs first, so that the subscriptions below come after the base's own start and
    // updateDrawerOpen has the last word on locationDrawerIsOpen.
    super.ngOnInit();
    this.subscriptions.add(
      this.appStateSelectors.locationDrawerIsOpen.subscribe((open) => {
        this.openFromQuorva = !!open;
        this.updateDrawerOpen();
      }),
    );
    this.subscriptions.add(
      this.localAppStateSelectors.openLocationDrawer.subscribe((open) => {
        this.openFromLocal = !!open;
        this.updateDrawerOpen();
      }),
    );
    this.isCateringMenu = showsCatering();
  }

  ngOnChanges({ location }: SimpleChanges): void {
    // Other inputs change nothing here, and without a store both values stay as they were. They
    // are worked out when the store is set, not as time passes.
    if (!location || !this.location) return;
    this.isLocationOpen = this.location.isOpenNowOrLaterToday();
    this.hasHours = offeredHours(this.location).length > 0;
  }

  updateDrawerOpen(): void {
    const open = this.openFromQuorva || this.openFromLocal;
    this.locationDrawerIsOpen = open; // the base has just set it by one of the two flags
    // With the local flag up, a fall of the other gives false || true, still open, so the focus
    // stays put. Without this check a second flag going up would note an element inside the drawer
    // as the one to return to.
    if (open === this.drawerOpenCombined) return;
    this.drawerOpenCombined = open;
    if (open) this.takeFocus();
    else this.returnFocus();
  }

  override async closeLocationDrawer(): Promise<void> {
    // This flag alone would hold the drawer open, whatever the base does with the other.
    this.localAppStateActions.setLocationDrawerState(false);
    await super.closeLocationDrawer();
  }

  launchBrowser(address: string): void {
    void this.browserLauncherService.launchBrowser(address);
  }

  navigateToCatering(): void {
    this.launchBrowser(cateringMenuAddress(this.location!));
  }

  fireGtm(): void {
    this.eventStateActions.genericEvent(cateringEntry('Location details - Start Catering Order', this.location!));
  }

  /**
   * True means that the element was in the document and was asked to take the focus, not that it
   * did. The page doesn't scroll to it.
   */
  focusIfConnected(element: Element | null | undefined): boolean {
    if (!(element instanceof HTMLElement) || !element.isConnected) return false;
    element.focus({ preventScroll: true });
    return true;
  }

  focusableElementsInDrawer(): HTMLElement[] {
    const panel = document.getElementById(PANEL);
    return panel ? tabStops(panel) : [];
  }

  private takeFocus(): void {
    // Noted before the timers run, because they move the focus away from it.
    this.focusedElBeforeOpen = document.activeElement instanceof HTMLElement ? document.activeElement : null;
    // The panel may not be drawn at the first try; without a panel there are no tab stops and
    // nothing happens.
    for (const delay of [0, 100]) {
      setTimeout(() => {
        if (this.drawerOpenCombined) this.focusIfConnected(this.focusableElementsInDrawer()[0]);
      }, delay);
    }
  }

  private returnFocus(): void {
    // Read before it is cleared; clearing keeps a later closing from returning to this card.
    const id = this.localAppStateSelectors.snapshot.locationDrawerReturnFocusLocationId;
    this.localAppStateActions.setLocationDrawerReturnFocusLocationId(null);
    const before = this.focusedElBeforeOpen;
    this.focusedElBeforeOpen = null;
    // Covers undefined too, while an id of 0 still counts as a card.
    if (id == null) {
      this.focusIfConnected(before);
      return;
    }
    let returned = false;
    for (const delay of RETURN_DELAYS) {
      setTimeout(() => {
        // A button that appears after 100 ms is missed at 0 and 50, gets the focus at 150, and the
        // try at 300 stops here.
        if (returned || this.drawerOpenCombined) return;
        returned = this.focusIfConnected(openerOf(id));
        if (!returned && delay === RETURN_DELAYS.at(-1)) this.focusIfConnected(before);
      }, delay);
    }
  }
}

/** The control on a store's card that opens its details. Pages left behind hold cards of the same store. */
function openerOf(id: number | string): Element | undefined {
  const opener = `button[aria-controls="${PANEL}"]`;
  const cards = [`[id="Box_${id}"]`, `[data-location-drawer-return="${id}"]`];
  // For the id 7 this looks for the button inside [id="Box_7"] or
  // [data-location-drawer-return="7"], and takes the first in document order that has a size.
  return [...document.querySelectorAll<HTMLElement>(cards.map((card) => `${card} ${opener}`).join())].find(isDrawn);
}

const isDrawn = ({ offsetWidth, offsetHeight }: HTMLElement) => offsetWidth > 0 && offsetHeight > 0;
