/*
 * Drives a two-slide onboarding carousel and the cross-fade between its slides. A change of slide
 * ends in onTabChange, which sets the number, the selection and the swipe locks; while a finger
 * drags, onSlideDrag works out the opacities from the distance moved, and onSlideTransitionEnd
 * settles them. The buttons report a click and move the carousel, leaving currentIdx to
 * onTabChange. Whether onboarding is over comes from the settings and the stored app state, read
 * again on entering.
 */
import { Component, ElementRef, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { ctaClick } from '../../../core/models/events/cta-click';
import { settingsStore } from '../../../core/settings/settings-store';
import { EventStateActions } from '../../../core/state/event-state-actions';
import { CarouselComponent, type CarouselOptions } from '../../../ui/carousel/carousel-component';
import { PushNotificationService } from '../../services/notifications/push-notification-service';
import { AppHomeBase, type OnboardingSlide } from './app-home-base';

/** Two steps into the phone app: turn on its messages, join the rewards. Elsewhere the choice between pickup and delivery. */
@Component({
  selector: 'app-custom-order-mode',
  imports: [CarouselComponent, IonContent, RouterLink, TranslatePipe],
  templateUrl: './custom-order-mode-component.html',
  styleUrl: './custom-order-mode-component.scss',
})
export class CustomOrderModeComponent extends AppHomeBase {
  private readonly pushNotificationService = inject(PushNotificationService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * The order counts: a slide's place here is the index that onTabChange compares with.
   */
  onboardingSlides: OnboardingSlide[] = [
    { template: 'pushNotifications', selected: true },
    { template: 'authentication', selected: false },
  ];
  /** The slide shown, counted from 1. */
  currentIdx = 1;
  readonly newSlideOpts: CarouselOptions = { ...this.slideOpts, slidesPerView: 1.7, spaceBetween: 20 };
  /**
   * Ionic also reports android for a browser on an Android phone, hence the second condition.
   */
  readonly isAndroidApp = inject(Platform).is('android') && settingsStore.isMobileApp === true;
  readonly canPush = this.pushNotificationService.isAvailable;
  readonly disableDelivery = settingsStore.disableDelivery === true;

  /** Text and picture of a slide fade as the guest drags it away, and those of the next one appear. */
  elmOpacityOne = 1;
  elmOpacityTwo = 0;
  /** Pixels until one has given way to the other. */
  private readonly step = 190;
  private slideElm: Element | null = null;
  private startLeft = 0;

  constructor() {
    super();
    // Sets the flags before the first rendering. No carousel exists yet, so the part that needs
    // one waits for a later entry.
    this.constructPage();
  }

  constructPage(): void {
    // Compares the whole address, query included: with "?from=link" added it no longer matches.
    if (this.router.url === '/order/app-home') this.appHome = true;
    // Where onboarding isn't required it counts as done, so entering at the app's own address
    // leads to the menu.
    if (!settingsStore.requireOnBoarding) {
      this.onBoardingComplete = true;
      return;
    }
    this.onBoardingComplete = this.appStateSelectors.snapshot.mobileAppSettings?.onboardingComplete === true;
    if (!this.swiper) return;
    void this.initializePermissions();
    void this.swiper.lockSwipeToPrev(!this.onBoardingComplete);
  }

  async initializePermissions(): Promise<void> {
    this.pushEnabled = (await this.pushNotificationService.getPushPermissionStatus()) === 'granted';
  }

  async onTabChange(index: number): Promise<void> {
    // Set before the call below, which picks the visible slide by this number.
    this.currentIdx = index + 1;
    this.showPresentSlide();
    await this.swiper?.slideTo(index);
    this.onboardingSlides.forEach((slide, place) => (slide.selected = place === index));
    this.canGoBack = index > 0;
    this.canGoForward = index < this.onboardingSlides.length - 1;
    // The locks follow the move and suit the place reached: index 0 bars going back, index 1 bars
    // going forward.
    await this.swiper?.lockSwipeToPrev(!this.canGoBack);
    await this.swiper?.lockSwipeToNext(!this.canGoForward);
  }

  onSlideDrag(): void {
    this.slideElm ??= this.host.querySelector(`#onboard-text-${this.currentIdx}`);
    if (!this.slideElm) return;
    const { left } = this.slideElm.getBoundingClientRect();
    // The first measurement of a drag becomes its origin. An origin of exactly 0 counts as unset
    // and is taken again on the next call.
    this.startLeft ||= left;
    const moved = this.startLeft - left;
    // Falls from 1 to 0 over 190 pixels and stays there. From 200 to 105 the text has moved 95, so
    // rest is 0.5. Slide 1 fades out on a move to the left, slide 2 on one to the right; the
    // outward directions change nothing.
    const rest = 1 - Math.min(Math.abs(moved), this.step) / this.step;
    if (moved > 0 && this.currentIdx === 1) this.fade(rest);
    else if (moved < 0 && this.currentIdx === 2) this.fade(1 - rest);
  }

  onSlideTransitionEnd(): void {
    // The next drag must find its own element and origin. A drag given up halfway also gets its
    // full opacity back here.
    this.startLeft = 0;
    this.slideElm = null;
    this.showPresentSlide();
  }

  async enablePushNotes(): Promise<void> {
    // Reported before the request, so the label tells the state in which the guest pressed.
    this.triggerCtaClickEvent(this.pushEnabled ? 'Push Notifications Enabled' : 'Enable Push');
    // Anything but consent keeps the guest on this slide, where skipAhead still leads on.
    if ((await this.pushNotificationService.requestPushPermissions(true)) !== 'granted') return;
    this.pushEnabled = true;
    await this.swiper?.slideNext();
  }

  async skipAhead(): Promise<void> {
    this.triggerCtaClickEvent('Skip Ahead');
    await this.swiper?.slideNext();
  }

  triggerCtaClickEvent(link_text: string): void {
    this.eventStateActions.genericEvent(ctaClick(link_text));
  }

  private showPresentSlide(): void {
    this.fade(this.currentIdx === 1 ? 1 : 0);
  }

  private fade(first: number): void {
    this.elmOpacityOne = first;
    this.elmOpacityTwo = 1 - first;
  }
}
