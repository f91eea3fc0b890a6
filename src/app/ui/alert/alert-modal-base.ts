import { Directive, Input, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import type { AlertContent } from '../../core/models/screens/alert-content';
import { AppStateActions } from '../../core/state/actions/app-state-actions';

export const ALERT_MODAL_ID = 'alertModal';

/** What every body of the app alert does: it hands the guest's answer to the callback and to the state. */
@Directive()
export abstract class AlertModalBase {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly modalController = inject(ModalController);

  /** The alert that this dialog was opened for; one that a page raises meanwhile gets a dialog of its own. */
  @Input({ required: true }) content!: AlertContent;

  readonly favoriteForm = this.generateForm();
  private answered = false;

  get form() {
    return this.favoriteForm.controls;
  }

  generateForm() {
    return new FormGroup({
      name: new FormControl('', { nonNullable: true, validators: [Validators.required, Validators.maxLength(24)] }),
    });
  }

  agreeWithRules(): void {
    this.submitForm(); // who waits for the confirmation reads the name at that moment
    this.answer(true);
  }

  close(): void {
    this.answer(false);
  }

  submitForm(): void {
    if (!this.content.hasFormField) return;
    this.appStateActions.setFavoriteName(this.favoriteForm.valid ? this.form.name.value : null);
  }

  /** True when the dialog closes; some alerts can't be dismissed. */
  dismissModal(data?: unknown): Promise<boolean> {
    return this.modalController.dismiss(data, undefined, ALERT_MODAL_ID).catch(() => false);
  }

  private answer(agreed: boolean): void {
    if (this.answered) return; // the second tap of a double tap, while the dialog slides away
    this.answered = true;
    if (agreed) this.appStateActions.confirmAlert();
    else this.appStateActions.discardAlert();
    this.appStateActions.closeAlertModal();
    void this.dismissModal(false).then((closes) => (this.answered = closes));
    this.content.callback?.(agreed);
  }
}
