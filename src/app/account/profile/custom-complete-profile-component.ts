/*
 * Collects a birthday and a favourite store, saves both and leads the guest on to the menu. The
 * form starts with the birthday from the state, while the store comes from the finder dialog and
 * is kept twice: as an object for the request and as its extref in the form, which makes the form
 * valid. Saving updates the profile first and adds the store second; a refused profile stops there
 * and is shown to the guest. Whether an ion-modal surrounds the component decides how it ends: a
 * dialog closes itself, a page follows the sign-in state instead.
 */
import { Component, DestroyRef, ElementRef, Input, type OnInit, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { DashboardService } from '../../core/flows/dashboard/dashboard-service';
import { AccountProfile } from '../../core/models/guests/account-profile';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { SeoService } from '../../core/services/page/seo-service';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { textAt, valueAt } from '../../core/util/outside-data';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { CustomFormErrorComponent } from '../../ui/form-error/custom-form-error-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { birthdayFromProfile, birthdayToProfile, notInFutureValidator, strictDateValidator } from './birthdays';
import { chooseFavoriteStore } from './choose-favorite-store';
import { FavoriteStoreComponent } from './favorite-store-component';

/** Asks a signed-in guest for birthday and favourite store: in a dialog, or as the page of the account's own address. */
@Component({
  selector: 'app-custom-complete-profile',
  imports: [
    BusyDirective,
    CustomFormErrorComponent,
    DialogHeadComponent,
    FavoriteStoreComponent,
    IonContent,
    ReactiveFormsModule,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-complete-profile-component.html',
  styleUrl: './custom-complete-profile-component.scss',
  host: { '[class.page-view]': '!dialog' },
})
export class CustomCompleteProfileComponent implements OnInit {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly dashboardService = inject(DashboardService);
  private readonly dialogOpener = inject(DialogOpener);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly seoService = inject(SeoService);
  private readonly loggerService = inject(LoggerService).for('CustomCompleteProfileComponent');

  private readonly destroyRef = inject(DestroyRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The opener goes on by itself: the dialog only closes. */
  @Input() showBirthdayModal?: boolean;

  /** What holds this component, unless it is the page itself. */
  dialog: HTMLIonModalElement | null = null;
  cpForm?: FormGroup;
  favoriteLocation: Restaurant | null = null;
  /** What the server says of the birthday. */
  birthdayErrorMessage = '';
  /**
   * Set while a save is running, which blocks a second submit.
   */
  saving: Promise<void> | null = null;
  /** A page that was left hears of a sign-out, too, and must not lead the guest anywhere. */
  private isShown = true;

  ngOnInit(): void {
    // The host element must already be inside the modal at this point; null means that this is the
    // page.
    this.dialog = this.host.closest('ion-modal');
    void this.dialog?.onWillDismiss().then(({ role }) => {
      // Only this role is handled here. dismissModal() and save() call goOn() themselves and
      // dismiss without a role, so they don't navigate twice.
      if (role === 'escape') void this.goOn(); // as after "Finish later"
    });
    this.constructForm();
    if (this.dialog) return; // it closes by itself
    this.appStateSelectors.authentication.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((user) => {
      // Also applies to the first value, so a page opened without a signed-in guest leads straight
      // to the start.
      if (!user && this.isShown) void this.router.navigateByUrl('/');
    });
  }

  ionViewWillEnter(): void {
    this.isShown = true;
    if (!this.dialog) this.seoService.addSeoData(this.route);
  }

  ionViewWillLeave(): void {
    this.isShown = false;
  }

  constructForm(): void {
    const { punchhUser, authentication } = this.appStateSelectors.snapshot;
    // "2000-05-17" becomes "05/17/2000". With no birthday in either place the field starts empty
    // and fails the required rule.
    const birthday = birthdayFromProfile(punchhUser?.birthday || authentication?.birthday); // a reload keeps only the latter
    this.cpForm = new FormGroup({
      birthday: new FormControl(birthday, [
        Validators.required,
        Validators.minLength(10),
        Validators.maxLength(10),
        strictDateValidator,
        notInFutureValidator,
      ]),
      favLocation: new FormControl<string | null>(null, Validators.required),
    });
  }

  reformatDate(event: Event, controlName: string): void {
    // The server's complaint was about the old text, so it goes as soon as the guest edits the
    // field.
    this.birthdayErrorMessage = '';
    this.dashboardService.reformatDate(event, this.cpForm!, controlName);
  }

  async openLocationFinder(): Promise<void> {
    const store = await chooseFavoriteStore(this.dialogOpener);
    // Closing the finder without a pick keeps the earlier choice.
    if (store) this.choose(store);
  }

  async deleteFavoriteLocation(store: Restaurant): Promise<void> {
    try {
      await this.appStateActions.deleteFavoriteLocation(store);
      // Cleared after the removal has succeeded; a failure leaves store and form as they were.
      this.choose(null);
    } catch (failure) {
      this.loggerService.error('favourite store not removed', failure);
    }
  }

  async changeFavoriteLocation(store: Restaurant): Promise<void> {
    // A failed removal is caught in there, so the finder opens either way. If the removal worked
    // and the guest then closes the finder, no store is left and the form can't be submitted.
    await this.deleteFavoriteLocation(store);
    await this.openLocationFinder();
  }

  submitForm(): void {
    // The callback of finally runs after the assignment, even if save() ends early, so the field
    // can't stay set once the save is over.
    if (this.cpForm?.valid && !this.saving) this.saving = this.save().finally(() => (this.saving = null));
  }

  /** "Finish later". On the page there is no dialog to close, and the guest just goes on. */
  async dismissModal(value?: unknown): Promise<void> {
    await this.close(value);
    await this.goOn();
  }

  private choose(store: Restaurant | null): void {
    this.favoriteLocation = store;
    // Keeps the control in step with the object. A store without an extref gives null, which
    // leaves the form invalid.
    this.cpForm?.patchValue({ favLocation: store?.extref ?? null });
  }

  /**
   * Relies on submitForm() having checked the form: a valid one has a favLocation, which choose()
   * sets together with favoriteLocation.
   */
  private async save(): Promise<void> {
    this.birthdayErrorMessage = '';
    const { birthday, favLocation } = this.cpForm!.value;
    const favouriteLocationExtrefs = favLocation ? String(favLocation) : null;
    try {
      await this.appStateActions.updateUser(
        new AccountProfile({ birthday: birthdayToProfile(birthday), favouriteLocationExtrefs }),
      );
    } catch (failure) {
      this.loggerService.error('profile not completed', failure);
      this.tellRefusal(failure);
      // The guest stays with the form as typed and can submit again.
      return;
    }
    try {
      await this.appStateActions.addFavoriteLocation(this.favoriteLocation!);
    } catch (failure) {
      this.loggerService.error('favourite store not added', failure); // the profile names it already
    }
    // A store that could not be added doesn't hold the guest up, as the profile has been saved by
    // then. The dialog closes before the navigation starts.
    await this.close();
    await this.goOn();
  }

  /** A birthday that the guest has typed is refused below its field, anything else in an alert. */
  private tellRefusal(failure: unknown): void {
    const errors = valueAt(failure, 'error', 'errors');
    // The first complaint about the birthday wins over the first general one: { base: ['Not yet.']
    // } alone gives "Not yet.". Errors under other keys give an empty text, and the alert falls
    // back to failureMessage().
    this.birthdayErrorMessage = textAt(errors, 'birthday', 0) ?? textAt(errors, 'base', 0) ?? '';
    // A birthday filled in from the profile isn't dirty, so its refusal is told in the alert as
    // well.
    if (this.birthdayErrorMessage && this.cpForm!.get('birthday')!.dirty) return;
    this.appStateActions.openAlertModalWith('Error', this.birthdayErrorMessage || failureMessage(failure), 'Okay');
  }

  private async close(value?: unknown): Promise<void> {
    // Does nothing on the page, where dialog is null.
    await this.dialog?.dismiss(value);
  }

  private async goOn(): Promise<void> {
    // With showBirthdayModal set the guest stays where the dialog was opened.
    if (!this.showBirthdayModal) await this.router.navigateByUrl('/menu');
  }
}
