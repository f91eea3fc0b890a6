import { ChangeDetectorRef, Directive, Input, type OnDestroy, type OnInit, ViewChild, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { Subscription, switchMap } from 'rxjs';
import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { PATIENCE, inTime } from '../../core/util/in-time';
import { isOutdated } from '../../core/util/time/ready-times';
import { CarouselComponent, type CarouselOptions } from '../../ui/carousel/carousel-component';
import { SlidesController } from '../../ui/carousel/slides-controller';
import { ORDER_SETUP_ID } from './order-setup-id';

/** The steps of the order-setup dialog, which shows one at a time. */
export type OrderSetupStep = 'handoff' | 'confirmDetails' | 'time' | 'curbside-info';

/** What the dialog asks the component of its handoff step. */
export interface HandoffStep {
  selectedHandoff?: string | null;
}

/** What the dialog asks the component of its time step. */
export interface TimeStep {
  inASAPMode(): boolean;
  inLaterMode(): boolean;
  /** The chosen time, for later. */
  selectedTimeDropdownIndex?: unknown;
  /** Whether the store has taken the wish for ASAP, which is sent as soon as it is chosen. */
  asapTaken: Promise<boolean>;
  /** Has the basket wait for the chosen time; rejects when the store refuses, after the guest was told. */
  updateDeliveryTimeInBasket(): Promise<void>;
}

/**
 * The dialog in which guests say how and when they get their order. A brand draws the steps in an `app-carousel` once `loaded`
 * is set, and names their components `#handoffStep` and `#timeStep`.
 */
@Directive()
export abstract class ModeSelectionBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);
  protected readonly modalController = inject(ModalController);

  @Input() currentMode: OrderSetupStep = 'time';
  /** The guest is only about to order. */
  @Input() beginOrderFlow = false;
  @Input() errMessage?: string;

  @ViewChild('handoffStep') handoffSelectionComponent?: HandoffStep;
  @ViewChild('timeStep') timeSelectionComponent?: TimeStep;

  readonly slideOpts: CarouselOptions = { allowTouchMove: false, autoHeight: true };
  basket: Basket | null = null;
  /** Where the basket is ordered. */
  selectedLocation: Restaurant | null = null;
  /** The time step may be left. */
  timeIsValid = false;
  loaded = false;
  /** A bag that was read a while ago is read anew, since its times are over. */
  protected reading?: Promise<void>;
  /** The same read, for which only a later time has to wait. */
  private latest?: Promise<void>;
  protected slides?: SlidesController;

  private readonly subscriptions = new Subscription();

  @ViewChild(CarouselComponent) protected set carousel(carousel: CarouselComponent | undefined) {
    if (!carousel || this.slides) return;
    this.slides = new SlidesController(carousel);
    void Promise.all([this.slides.update(), this.reading]).then(() => (this.loaded = true));
  }

  ngOnInit(): void {
    const { basket: left } = this.appStateSelectors.snapshot;
    if (left && isOutdated(left)) {
      this.latest = this.readBag();
      // Who orders for now needs none of its times, and doesn't wait while the bag's own is still to come.
      if (!left.inASAPMode() || left.getEarliestReadyTime().isBefore(Date.now())) this.reading = this.latest;
    }
    const baskets = this.appStateSelectors.basket.pipe(
      switchMap((basket) => {
        this.basket = basket ?? null;
        return this.storeOf(this.basket);
      }),
    );
    this.subscriptions.add(baskets.subscribe((store) => (this.selectedLocation = store)));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /** The steps also report while they are being drawn, when the rest of the dialog is already. */
  onTimeValueChanged(): void {
    this.changeDetectorRef.detectChanges();
    const step = this.timeSelectionComponent;
    if (step?.inLaterMode()) this.reading = this.latest;
    this.timeIsValid = !!step && (step.inLaterMode() ? !!step.selectedTimeDropdownIndex : step.inASAPMode());
    this.changeDetectorRef.detectChanges();
  }

  onHandoffChanged(): void {
    this.changeDetectorRef.detectChanges();
  }

  /** Has the order handed over as the guest has chosen. */
  async setHandoffInBasket(): Promise<void> {
    const mode = this.handoffSelectionComponent?.selectedHandoff;
    if (!mode || mode === this.basket?.deliverymode) return;
    await (mode === 'curbside' ? this.appStateActions.makeCurbside() : this.appStateActions.setDeliveryMode(mode));
  }

  async dismissModal(result?: unknown): Promise<void> {
    await this.close(result);
  }

  /** This dialog only: an alert that lies over it would take the result for the guest's answer. */
  protected async close(result?: unknown): Promise<void> {
    await this.modalController.dismiss(result, undefined, ORDER_SETUP_ID).catch(() => false); // it closes already
  }

  /** It may be gone by now. The dialog is then only coming up, when its controller doesn't know it yet. */
  private async readBag(): Promise<void> {
    const read = this.appStateActions.getBasket(true);
    await inTime(read, PATIENCE, null).catch(() => undefined); // what was known before has to do
    this.reading = this.latest = undefined;
    if (this.appStateSelectors.snapshot.basket) return;
    await document.querySelector<HTMLIonModalElement>(`#${ORDER_SETUP_ID}`)?.dismiss();
  }

  private async storeOf(basket: Basket | null): Promise<Restaurant | null> {
    if (!basket || basket.restaurant) return basket?.restaurant ?? null;
    try {
      return (await this.appStateActions.getLocation(basket.vendorid!, false)) ?? null;
    } catch {
      return null; // the facade has recorded it; what needs the store stays hidden
    }
  }
}
