import { Component, ElementRef, Input, type OnDestroy, type OnInit, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import type { Basket } from '../../core/models/basket/basket';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { deviceStorage } from '../../core/util/browser-storage';
import { isCateringStore } from '../../core/util/addresses/catering-site';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { carQuestions } from '../curbside/car-questions';
import { CustomCurbsideInfoComponent } from '../curbside/custom-curbside-info-component';
import { CustomHandoffSelectionComponent } from './custom-handoff-selection-component';
import { CustomTimeSelectionComponent } from './custom-time-selection-component';
import { DineInPermissionService } from './dine-in-permission-service';
import { SELECTED_HANDOFF } from './handoff-choice';
import { ModeSelectionBase, type OrderSetupStep } from './mode-selection-base';
import { orderAddress } from './order-address';

const CLOSE_LABELS: Record<OrderSetupStep, string> = {
  handoff: 'Close handoff selection dialog',
  time: 'Close time selection dialog',
  confirmDetails: 'Close details confirmation dialog',
  'curbside-info': 'Close curbside information dialog',
};

/** How and when the guest gets the order: the way of handing over, the place, the time, and the car for curbside. */
@Component({
  selector: 'app-custom-mode-selection',
  imports: [
    BusyDirective,
    CarouselComponent,
    CustomCurbsideInfoComponent,
    CustomHandoffSelectionComponent,
    CustomTimeSelectionComponent,
    DialogHeadComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-mode-selection-component.html',
  styleUrl: './custom-mode-selection-component.scss',
})
export class CustomModeSelectionComponent extends ModeSelectionBase implements OnInit, OnDestroy {
  private readonly eventStateActions = inject(EventStateActions);
  private readonly locationService = inject(DineInPermissionService);
  private readonly loggerService = inject(LoggerService).for('CustomModeSelectionComponent');
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The guest is on the way to the checkout and looks over the details once more. */
  @Input() confirmDetails = false;
  /** How the order was handed over when the dialog opened. */
  @Input() modeSelected?: string;
  @Input() cateringCheckoutClicked = false;
  /** The guest confirms the store, or goes to choose another one. */
  @Input() changeLocation = false;
  /** Hours that the kitchen needs for a catering order of this size. */
  @Input() neededPrepTimerHrs?: number | null;

  readonly currentUrl = this.router.url;
  readonly changeOrderType = /my-bag|menu|checkout|confirmation/.test(this.currentUrl);
  readonly isConfirmationPage = this.currentUrl.includes('confirmation');
  readonly isDesktop = this.platform.width() >= 1024;
  protected readonly addressOf = orderAddress;
  /** A change is on its way to the store. */
  busy = false;
  /** Why the store has refused the last change. */
  protected refusal?: string;
  private phoneChecked: Promise<void> = Promise.resolve();
  private resumes?: Subscription;

  override ngOnInit(): void {
    super.ngOnInit();
    if (!this.needsPhonePermissions()) return;
    this.phoneChecked = this.locationService.performLocAndNotificationCheck();
    this.initializeAppStateListener();
  }

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    this.resumes?.unsubscribe();
  }

  /** The guest may come back from the phone's settings. */
  initializeAppStateListener(): void {
    this.resumes = this.platform.resume.subscribe(() => {
      this.loggerService.log('App is active, rechecking permissions...');
      this.phoneChecked = this.locationService.performLocAndNotificationCheck();
    });
  }

  /** The confirmation page changes no catering orders here, and the bag may be another order. */
  get isCateringOrder(): boolean {
    return !this.isConfirmationPage && isCateringStore(this.basket?.restaurant ?? this.selectedLocation);
  }

  get heading(): string {
    const isTime = this.currentMode === 'time';
    if (this.isCateringOrder && !this.cateringCheckoutClicked) return 'Order From';
    if (this.changeOrderType && !this.confirmDetails && !isTime) return 'Change Order Type';
    if (isTime) return 'Confirm Time';
    return this.confirmDetails ? 'Confirm Details' : 'Start Order';
  }

  get modeSelectionCloseAriaLabel(): string {
    return CLOSE_LABELS[this.currentMode] ?? 'Close dialog';
  }

  protected get chosenHandoff(): string | null | undefined {
    return this.handoffSelectionComponent?.selectedHandoff;
  }

  /** Names the way of handing over that "Continue" takes. */
  protected get continueText(): string | null {
    const mode = this.chosenHandoff;
    return mode ? `Order.handoff_options.${mode === 'dispatch' ? 'delivery' : mode}` : null;
  }

  protected get confirmHeading(): string {
    if (this.modeSelected === 'dinein') return 'Common.Labels.Please_Confirm_Location';
    const toAddress = this.changeLocation && this.basket?.isDelivery();
    return `Common.Labels.${toAddress ? 'Delivery' : 'Pick_Up'}_Location`;
  }

  /** With one way only there is nothing to ask; the step then keeps the way that it finds. */
  protected get asksForHandoff(): boolean {
    const isSettled = this.modeSelected === 'dinein' || this.isCateringOrder || this.changeLocation || this.isDesktop;
    const modes = this.selectedLocation?.getSupportedHandoffModes() ?? [];
    return !isSettled && modes.filter((mode) => mode !== 'curbside').length >= 2; // curbside is chosen elsewhere
  }

  /** Goes on from the first step. */
  async handleClick(): Promise<void> {
    if (this.isCateringOrder) return this.dismissModal(false);
    const mode = this.chosenHandoff;
    if (!mode || this.busy) return;
    this.fireGtm(mode);
    await this.setHandoffInBasket();
  }

  /** The dialog goes on when the store has agreed; else it stays and says why not. */
  override async setHandoffInBasket(): Promise<void> {
    const mode = this.chosenHandoff;
    if (!mode) return;
    await this.change(async () => {
      if (this.isConfirmationPage) {
        // The page brings the placed order back first. The bag that is open now may be another order.
        deviceStorage.remove(SELECTED_HANDOFF);
        await this.close({ mode, confirmed: true });
      } else if (mode === 'dinein') {
        await this.changeToDineIn();
      } else {
        await super.setHandoffInBasket();
        deviceStorage.remove(SELECTED_HANDOFF);
        if (this.beginOrderFlow && !settingsStore.timeSelectionAtCheckout) await this.close(true);
        else this.showStep('time');
      }
    });
  }

  /** The phone only knows of the guest's arrival where these pages have asked for its permissions. */
  performPermissionChecks(address: string): boolean {
    return /finder|checkout/.test(address) || (address.includes('menu') && !address.includes('location'));
  }

  /** Goes on from the time. ASAP was sent when the guest chose it. */
  async updateOrderTimeInBasket(): Promise<void> {
    const step = this.timeSelectionComponent;
    if (!step || this.reading) return; // the cover stops no keyboard
    await this.change(async () => {
      const taken = step.inLaterMode() ? await hasWritten(step.updateDeliveryTimeInBasket()) : await step.asapTaken;
      if (!taken) return;
      if (this.basket?.isCurbside() && carQuestions(this.basket).length) return this.showStep('curbside-info');
      await this.close({ confirmed: true, mode: this.basket?.deliverymode });
    });
  }

  async previousSlide(step: OrderSetupStep): Promise<void> {
    this.showStep(step);
    await this.slides?.slidePrev();
  }

  /** Asks whether the order is to be delivered after all, or picked up. */
  async dismissAndSwitchHandoffMode(basket: Basket): Promise<void> {
    await this.dismissModal(false);
    this.appStateActions.closeAlertModal();
    await (basket.isDelivery() ? this.confirmSwitchToCarryout() : this.confirmSwitchToDelivery(basket));
  }

  async confirmSwitchToCarryout(): Promise<void> {
    const subTitle = 'You are ordering for Delivery. Do you want to switch to Carry-Out?';
    if (await this.confirmSwitch('Switch to Carry-Out', subTitle)) await this.router.navigateByUrl('/order/finder');
  }

  async confirmSwitchToDelivery(basket: Basket): Promise<void> {
    const present = basket.deliverymode === 'dinein' ? 'Dine-In' : 'Carry-Out';
    const subTitle = `You are ordering for ${present}. Do you want to switch to delivery?`;
    if (await this.confirmSwitch('Switch to Delivery', subTitle))
      await this.router.navigateByUrl('/order/actions/delivery');
  }

  /** To the page where another store or address is chosen. */
  async dismissAndChangeLocation(basket: Basket): Promise<void> {
    await this.close(false);
    await this.router.navigateByUrl(`/order/actions/${basket.isDelivery() ? 'delivery' : 'pickup'}`);
  }

  async dismissConfirmModal(): Promise<void> {
    await this.close({ confirmed: false, mode: 'pickup' });
  }

  /** Forgets the chosen way of handing over: the next dialog begins with the basket's. */
  override async dismissModal(result?: unknown): Promise<void> {
    deviceStorage.remove(SELECTED_HANDOFF);
    await super.dismissModal(result);
  }

  fireGtm(mode: string): void {
    const event = { event_name: 'update_order_mode', params: { order_mode: mode } };
    this.eventStateActions.genericEvent(new GenericTrackingEvent(event));
  }

  protected async confirmStep(): Promise<void> {
    if (this.busy) return;
    if (this.changeLocation) await this.dismissModal(false);
    else await (this.isCateringOrder ? this.dismissConfirmModal() : this.setHandoffInBasket());
  }

  private confirmSwitch(button: string, subTitle: string): Promise<boolean> {
    return this.appStateActions.ask({ title: 'Confirm Details', subTitle, button, closeButton: 'Cancel' });
  }

  private async changeToDineIn(): Promise<void> {
    if (!this.needsPhonePermissions()) return this.locationService.handleSuccess();
    await this.phoneChecked;
    await this.locationService.requiredDineInConditionalChecks();
  }

  private needsPhonePermissions(): boolean {
    return settingsStore.isMobileApp === true && this.performPermissionChecks(this.currentUrl);
  }

  private showStep(step: OrderSetupStep): void {
    this.currentMode = step;
    this.changeDetectorRef.detectChanges();
    this.host.querySelector<HTMLElement>('.step h3')?.focus(); // the pressed button has gone with its step
  }

  private async change(work: () => Promise<void>): Promise<void> {
    if (this.busy) return;
    this.busy = true;
    this.refusal = undefined;
    try {
      await work();
    } catch (failure) {
      this.refusal = failureMessage(failure);
    } finally {
      this.busy = false;
    }
  }
}

function hasWritten(writing: Promise<void>): Promise<boolean> {
  return writing.then(
    () => true,
    () => false, // the time step has told the guest
  );
}
