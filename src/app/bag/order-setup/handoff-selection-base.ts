import {
  type AfterViewInit,
  Directive,
  EventEmitter,
  Input,
  type OnDestroy,
  type OnInit,
  Output,
  inject,
} from '@angular/core';
import { Subscription } from 'rxjs';
import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import type { HandoffStep } from './mode-selection-base';

/** Lets the guest choose how the store hands the order over. The host applies the choice to the basket. */
@Directive()
export abstract class HandoffSelectionBase implements HandoffStep, OnInit, AfterViewInit, OnDestroy {
  protected readonly appStateSelectors = inject(AppStateSelectors);

  @Input() isCateringMenu = false;
  /** The short form, without descriptions. */
  @Input() confirmDetails = false;
  /** A way of handing over is chosen. */
  @Output() readonly valueChanged = new EventEmitter<true>();

  basket: Basket | null = null;
  /** The store whose ways of handing over are listed. */
  selectedLocation: Restaurant | null = null;
  supportedHandoffModes: string[] = [];
  selectedHandoff: string | null = null;
  private drawn = false;
  private readonly subscriptions = new Subscription();

  ngOnInit(): void {
    this.subscriptions.add(
      this.appStateSelectors.basket.subscribe((basket) => {
        this.basket = basket ?? null;
        if (!basket) return;
        this.listModesOf(basket.restaurant ?? this.appStateSelectors.snapshot.selectedLocation ?? null);
        this.presetHandoffMode();
      }),
    );
  }

  ngAfterViewInit(): void {
    this.drawn = true;
    this.reportChange();
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  /** Begins with the basket's way, unless the store doesn't offer it. */
  presetHandoffMode(): void {
    const isRefused = this.basket?.isInStorePickup() && !this.selectedLocation?.canpickup;
    this.choose(isRefused ? null : this.basket?.deliverymode);
  }

  selectHandoffOption(mode: string): void {
    this.choose(mode);
  }

  protected choose(mode: string | null | undefined): void {
    this.selectedHandoff = mode || null;
    this.reportChange();
  }

  protected listModesOf(store: Restaurant | null): void {
    this.selectedLocation = store;
    this.supportedHandoffModes = store?.getSupportedHandoffModes() ?? [];
  }

  /** Not while this part is being drawn, when the host is too. */
  private reportChange(): void {
    if (this.drawn && this.selectedHandoff) this.valueChanged.emit(true);
  }
}
