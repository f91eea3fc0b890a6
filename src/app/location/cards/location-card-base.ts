import { Directive, EventEmitter, Input, type OnDestroy, type OnInit, Output, inject } from '@angular/core';
import { Subscription } from 'rxjs';
import { FavoriteStoreService } from '../../core/flows/favorite-store-service';
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { User } from '../../core/models/guests/user';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { addressText, townText } from '../../core/util/addresses/address-text';

/** One store, wherever it is shown. It begins no order: the page that holds it is told what the guest wants. */
@Directive()
export abstract class LocationCardBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly subscriptions = new Subscription();
  protected readonly addressText = addressText;
  protected readonly townText = townText;
  private readonly favoriteStoreService = inject(FavoriteStoreService);

  @Input() location?: Restaurant | null;
  /** The list's selected store. */
  @Input() selectedLocationId: number | string | null = -1;
  /** The store is one of the signed-in guest's favourites. */
  @Input() saved = false;
  @Input() authentication: User | null | undefined;
  /** "finder-select" is the layout for choosing a store in a dialog. */
  @Input() layout = 'defaultTemplate';
  @Input() showDistance = true;
  /** Where pictures of stores are kept. */
  @Input() host?: string;

  // eslint-disable-next-line @angular-eslint/no-output-on-prefix -- the lists know it by this name
  @Output() readonly onSelected = new EventEmitter<Restaurant | null | undefined>();
  @Output() readonly orderNow = new EventEmitter<Restaurant | null | undefined>();
  @Output() readonly orderCurbside = new EventEmitter<Restaurant | null | undefined>();
  @Output() readonly selected = new EventEmitter<Restaurant | null | undefined>();
  @Output() readonly useThisLocation = new EventEmitter<Restaurant | null | undefined>();
  @Output() readonly updateNow = new EventEmitter<Restaurant | null | undefined>();

  locationDrawerIsOpen = false;
  private savingFavorite = false;

  ngOnInit(): void {
    const { locationDrawerIsOpen, authentication } = this.appStateSelectors;
    this.subscriptions.add(locationDrawerIsOpen.subscribe((open) => (this.locationDrawerIsOpen = !!open)));
    this.subscriptions.add(authentication.subscribe((user) => (this.authentication = user ?? null)));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  onLocationSelected(store: Restaurant | null | undefined): void {
    this.onSelected.emit(store);
  }

  orderNowClick(event?: Event): void {
    event?.stopPropagation();
    this.orderNow.emit(this.location);
  }

  useThisLocationHandler(): void {
    this.useThisLocation.emit(this.location);
  }

  async openLocationDrawer(store: Restaurant): Promise<void> {
    await this.appStateActions.setActiveDrawerLocation(store);
    this.appStateActions.toggleLocationDrawer(true);
    this.selected.emit(store);
  }

  async closeLocationDrawer(): Promise<void> {
    await this.appStateActions.setActiveDrawerLocation(null);
    this.appStateActions.toggleLocationDrawer(false);
    this.useThisLocation.emit();
  }

  async clickHeart(event: Event, store: Restaurant): Promise<void> {
    event.stopPropagation(); // the card around the heart would select the store
    await this.toggleFavorite(store);
  }

  /** Where guests have one favourite only, they are asked before it changes. */
  async toggleFavorite(store: Restaurant): Promise<void> {
    if (this.savingFavorite) return;
    this.savingFavorite = true;
    try {
      if (this.saved) {
        await this.appStateActions.deleteFavoriteLocation(store);
        this.saved = false;
      } else this.saved = await this.favoriteStoreService.add(store);
    } catch {
      // reported already; the heart stays as it was
    } finally {
      this.savingFavorite = false;
    }
  }
}
