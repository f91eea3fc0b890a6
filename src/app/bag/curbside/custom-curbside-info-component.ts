/*
 * Shows the questions about the guest's car as text fields and offers three ways on: save, go
 * back, or switch to delivery. The inherited class builds the form from the basket and sends the
 * answers; this one draws it, marks required fields left empty and moves the focus to the first of
 * them. Every dismissal goes through the modal controller, whether the form stands alone or closes
 * a longer setup.
 */
import { Component, ElementRef, EventEmitter, Output, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { CustomFormErrorComponent } from '../../ui/form-error/custom-form-error-component';
import { carQuestions } from './car-questions';
import { CurbsideInfoBase } from './curbside-info-base';

/** The form about the guest's car: the last step of the order setup, or a dialog of its own before the checkout. */
@Component({
  selector: 'app-custom-curbside-info',
  imports: [CustomFormErrorComponent, DialogHeadComponent, ReactiveFormsModule],
  template: `
    @if (!belongsToSlideGroup) {
      <app-dialog-head headingId="curbside-info-title" heading="Describe Your Car" (closed)="handleDismiss(false)" />
    }
    @if (curbsideForm; as form) {
      <form [class.dialog-body]="!belongsToSlideGroup" [formGroup]="form" (ngSubmit)="submit()">
        @for (field of questions; track field.id) {
          <div>
            <div class="field" [class.invalid]="isMissing(field.id)">
              <input
                type="text"
                placeholder=" "
                [id]="'curbside-info-' + field.id"
                [formControlName]="field.id + 'Curb'"
                [required]="field.isrequired"
                [attr.aria-invalid]="isMissing(field.id)"
                [attr.aria-describedby]="isMissing(field.id) ? field.id + '-error' : null"
              />
              <label [for]="'curbside-info-' + field.id">{{ field.label }}</label>
            </div>
            @if (field.isrequired) {
              <app-custom-form-error
                aria-live="polite"
                key="required"
                [id]="field.id + '-error'"
                [control]="getControl(field.id, form)"
              >
                {{ field.label }} is required
              </app-custom-form-error>
            }
          </div>
        }
        @if (refusal) {
          <p class="notice" role="alert">{{ refusal }}</p>
        }
        <div class="pair">
          <button
            type="button"
            class="btn--secondary"
            aria-label="Go back to time selection"
            (click)="handlePreviousSlide()"
          >
            Back
          </button>
          <button type="submit" class="btn--primary">{{ buttonText }}</button>
        </div>
        <p>
          Looking for delivery instead?
          <button type="button" class="btn--text-link" (click)="confirmSwitchToDelivery()">Switch to Delivery</button>
        </p>
      </form>
    }
  `,
  styles: `
    form {
      display: grid;
      gap: 14px;
    }

    .pair {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 12px;
      padding-top: 6px;
    }

    p {
      margin: 0;
    }

    p:not(.notice) {
      text-align: center;
    }
  `,
  host: { '[class.dialog]': '!belongsToSlideGroup' },
})
export class CustomCurbsideInfoComponent extends CurbsideInfoBase {
  private readonly router = inject(Router);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  @Output() readonly goBack = new EventEmitter<true>();

  /**
   * Filters the same basket that createForm used, so each question drawn has its control in the
   * form. A missing basket gives an empty list. Each call returns a new array, and the template
   * tracks by id to keep the inputs in place.
   */
  protected get questions() {
    return carQuestions(this.basket);
  }

  /**
   * The event goes out in both settings. Within the order setup nothing is closed here, and the
   * parent has to show the earlier step; typed answers are not sent to the store.
   */
  handlePreviousSlide(): void {
    this.goBack.emit(true);
    if (!this.belongsToSlideGroup) super.handleDismiss(false); // alone in its dialog, it has no step before
  }

  /** Ends the dialog, also where the form is only its last step. */
  override handleDismiss(result: boolean): void {
    // The inherited version would emit outputSuccess inside the order setup and leave the dialog
    // open. Here a successful save closes the whole dialog with true in both settings.
    void this.modalController.dismiss(result).catch(() => false); // it is closed already
  }

  override async submit(): Promise<void> {
    // Started before the save, because the inherited submit returns early on an invalid form just
    // after marking its fields. With a valid form the timer still fires but finds nothing missing,
    // so the focus stays where it is.
    setTimeout(() => this.focusFirstError(), 500); // screen readers first say what is wrong
    await super.submit();
  }

  async confirmSwitchToDelivery(): Promise<void> {
    // The form's dialog closes before the question appears, and a failed dismissal doesn't hold
    // the question back. A guest who then declines stays on the page with the form gone and its
    // answers unsaved.
    await this.modalController.dismiss(false).catch(() => false);
    const agreed = await this.appStateActions.ask({
      title: 'Are You Sure?',
      description: 'Switching to Delivery may change the availability of some items in your cart',
      button: 'Yes, continue anyway',
      closeButton: 'No, stick to pickup',
    });
    if (agreed) await this.router.navigateByUrl('/order/actions/delivery');
  }

  /**
   * Needs both conditions: an untouched empty field stays unmarked until a submit makes it dirty,
   * while one that was typed in and emptied again is marked at once. Optional questions have no
   * required validator and never count.
   */
  protected isMissing(id: number): boolean {
    const control = this.curbsideForm && this.getControl(id, this.curbsideForm);
    return !!control?.dirty && control.hasError('required');
  }

  private focusFirstError(): void {
    // The questions come in the order in which they are drawn, so the first match is the topmost
    // field. For question 21 the selector is #curbside-info-21, which must stay in step with the
    // id in the template.
    const missing = this.questions.find(({ id }) => this.isMissing(id));
    if (missing) this.host.querySelector<HTMLElement>(`#curbside-info-${missing.id}`)?.focus();
  }
}
