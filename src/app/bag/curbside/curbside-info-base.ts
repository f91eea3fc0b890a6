import { Directive, EventEmitter, Input, type OnInit, Output, inject } from '@angular/core';
import { type AbstractControl, FormControl, FormGroup, Validators } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import type { Basket } from '../../core/models/basket/basket';
import { CustomFieldValue } from '../../core/models/basket/custom-field-value';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { failureMessage } from '../../core/util/failures';
import { FormService } from '../../core/util/forms/form-service';
import { LoggerService } from '../../core/util/logger-service';
import { carQuestions } from './car-questions';

/** What the store wants to know about the guest's car, as a form whose answers go to the basket. */
@Directive()
export abstract class CurbsideInfoBase implements OnInit {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly appStateSelectors = inject(AppStateSelectors);
  protected readonly formService = inject(FormService);
  protected readonly modalController = inject(ModalController);
  protected readonly translateService = inject(TranslateService);
  protected readonly loggerService = inject(LoggerService).for('CurbsideInfoBase');

  /** The form is a step of the order-setup dialog, which then hears the result instead of being closed. */
  @Input() belongsToSlideGroup = false;
  /** True when the answers are saved. */
  @Output() readonly outputSuccess = new EventEmitter<boolean>();

  basket: Basket | null = null;
  selectedLocation: Restaurant | null = null;
  curbsideForm?: FormGroup<Record<string, FormControl<string>>>;
  buttonText = 'Save';
  /** Why the store hasn't taken the answers; the form stays as it was typed. */
  refusal: string | null = null;
  private saving = false;

  ngOnInit(): void {
    this.createForm();
  }

  createForm(): void {
    const { basket, selectedLocation } = this.appStateSelectors.snapshot;
    this.basket = basket ?? null;
    this.selectedLocation = selectedLocation ?? null;
    this.curbsideForm = new FormGroup(
      Object.fromEntries(
        carQuestions(this.basket).map(({ id, value, isrequired }) => [
          controlName(id),
          new FormControl(value ?? '', { nonNullable: true, validators: isrequired ? Validators.required : null }),
        ]),
      ),
    );
  }

  getControl(id: number, form: FormGroup): AbstractControl | null {
    return form.get(controlName(id));
  }

  async submit(): Promise<void> {
    const form = this.curbsideForm;
    if (!form || this.saving) return;
    if (form.invalid) return this.formService.dirtyForm(form);
    if (!Object.keys(form.controls).length) return;
    this.saving = true;
    this.refusal = null;
    try {
      await this.save(this.updateValues());
      this.handleDismiss(true);
    } catch (failure) {
      this.loggerService.error('The curbside details are not saved', failure);
      this.refusal = failureMessage(failure);
    } finally {
      this.saving = false;
    }
  }

  /**
   * The basket's questions with the guest's answers. The basket itself gets them from the server: one that holds unsaved
   * answers would pass for complete at the checkout.
   */
  updateValues(): CustomFieldValue[] {
    const answers = this.curbsideForm?.getRawValue() ?? {};
    return (this.basket?.customfields ?? []).map(
      (field) => new CustomFieldValue({ ...field, value: answers[controlName(field.id)] ?? field.value }),
    );
  }

  handleDismiss(result: boolean): void {
    if (this.belongsToSlideGroup) this.outputSuccess.emit(result);
    else void this.modalController.dismiss(result).catch(() => false); // it is closed already
  }

  /** Leaves without saving. While a question is open, the guest picks the order up inside: nobody would find the car. */
  async dismissModal(): Promise<void> {
    const fields = this.appStateSelectors.snapshot.basket?.customfields ?? [];
    if (!settingsStore.stronglySuggestCurbside) {
      if (!fields.length) return;
      if (fields.some(({ value }) => !value)) await this.switchToPickup();
    }
    this.handleDismiss(false);
  }

  /** The store's own words on how the order is handed over, else ours. */
  findHandoffInstructions(): string | null {
    const curbside = this.basket?.isCurbside() ?? false;
    const labels: { key: string; value: string }[] = this.selectedLocation?.labels ?? [];
    if (labels.length) {
      const mode = this.basket?.deliverymode ?? '';
      const fits = (key: string) =>
        key.includes(mode) && key.includes('instructions') && (curbside || !key.includes('curbside'));
      return labels.find(({ key }) => fits(key))?.value ?? null;
    }
    if (curbside) return this.translateService.instant('Order.curbside_please_call');
    const way = this.basket?.isDelivery() ? 'delivery' : 'pickup';
    return this.translateService.instant(`Order.handoff_instructions.${way}`);
  }

  /** The first refusal ends it. */
  private async save(fields: CustomFieldValue[]): Promise<void> {
    for (const field of fields) await this.appStateActions.setCustomField(field, String(this.basket!.id));
  }

  private async switchToPickup(): Promise<void> {
    try {
      await this.appStateActions.makePickup();
    } catch (failure) {
      // The order stays curbside, and the checkout asks for the details again.
      this.loggerService.error('The order is still for curbside', failure);
    }
  }
}

function controlName(id: number): string {
  return `${id}Curb`;
}
