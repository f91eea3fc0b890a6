/*
 * Holds the onboarding state and page life cycle that a concrete first page builds on. On
 * entering, constructPage sets the flags, and a guest who is done goes on to the menu. Once a
 * carousel is rendered, its controller is kept in swiper, and slide changes pass through
 * slideChanged to the subclass's onTabChange. Leaving the page stores completion in the app state,
 * where a later visit finds it.
 */
import { type AfterViewInit, Directive, type OnDestroy, type QueryList, ViewChildren, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Subscription, startWith } from 'rxjs';
import { NativeShellService } from '../../../core/flows/native-shell-service';
import { MobileAppSettings } from '../../../core/models/screens/mobile-app-settings';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../../core/state/app-state-selectors';
import type { CarouselComponent, CarouselOptions } from '../../../ui/carousel/carousel-component';
import { SlidesController } from '../../../ui/carousel/slides-controller';

export interface OnboardingSlide {
  template: string;
  selected: boolean;
}

/** The first page of the phone app's first run. Whoever leaves it, by any way, is done with onboarding. */
@Directive()
export abstract class AppHomeBase implements AfterViewInit, OnDestroy {
  protected readonly router = inject(Router);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly appActions = inject(AppStateActions);
  protected readonly nativeShellService = inject(NativeShellService);

  /** Shown at its own address; at others the page offers to start an order. */
  appHome = false;
  onBoardingComplete = false;
  slideOpts: CarouselOptions = { allowTouchMove: true, allowSlidePrev: false };
  abstract onboardingSlides: OnboardingSlide[];
  canGoBack = false;
  canGoForward = true;
  pushEnabled = false;
  swiper?: SlidesController;
  @ViewChildren('swiper') slidesList!: QueryList<CarouselComponent>;
  protected readonly subs = new Subscription();

  abstract constructPage(): void;
  abstract onTabChange(index: number): Promise<void>;
  abstract enablePushNotes(): Promise<void>;

  ngAfterViewInit(): void {
    // The list's changes report later updates, not what it holds now, so the present list is sent
    // first. A carousel that is rendered later is still picked up.
    const carousels = this.slidesList.changes.pipe(startWith(this.slidesList));
    this.subs.add(
      carousels.subscribe(({ first }: QueryList<CarouselComponent>) => {
        // Without a carousel in the view there is nothing to control, and an earlier controller
        // stays in place.
        if (!first) return;
        this.swiper = new SlidesController(first);
        void this.swiper.update();
      }),
    );
  }

  ngOnDestroy(): void {
    this.subs.unsubscribe();
  }

  ionViewWillEnter(): void {
    // Has to come first, since it sets both flags that the redirect below depends on.
    this.constructPage();
    // A guest who comes back has nothing left to see here.
    if (this.appHome && this.onBoardingComplete) void this.router.navigateByUrl('/menu', { replaceUrl: true });
  }

  ionViewDidLeave(): void {
    const settings = this.appStateSelectors.snapshot.mobileAppSettings;
    // The headers are set up on the first leave alone; later ones find the flag stored. The spread
    // keeps the other settings, such as the device id, and copes with there being none yet.
    if (!settings?.onboardingComplete) {
      this.appActions.setMobileAppSettings(new MobileAppSettings({ ...settings, onboardingComplete: true }));
      this.nativeShellService.initializePunchhHeaders();
      this.nativeShellService.initializeParHeaders();
    }
    this.appActions.setRedirect(null);
    this.onBoardingComplete = true;
  }

  async slideChanged(): Promise<void> {
    const index = await this.swiper?.getActiveIndex();
    // Index 0 is the first slide and must get through, so the test is for undefined, which a
    // missing controller gives.
    if (index !== undefined) await this.onTabChange(index);
  }
}
