import { type AfterViewInit, Directive, ElementRef, Injector, Input, type OnChanges, inject } from '@angular/core';
import { type AbstractControl, NG_VALIDATORS, NgControl, type ValidationErrors, type Validator } from '@angular/forms';
import { formatField } from '../../core/util/forms/field-formats';
import { formatPostalCode, isPostalCode } from './postal-codes';

/** Formats a postal code while the guest types it, and checks it against the countries given. */
@Directive({
  selector: 'input[zip-code]',
  providers: [{ provide: NG_VALIDATORS, useExisting: ZipCodeDirective, multi: true }],
  host: { '(input)': 'format($event)' },
})
export class ZipCodeDirective implements AfterViewInit, OnChanges, Validator {
  /** "us" and "ca" are known; without any, every text passes. */
  @Input() countries: string | string[] = [];

  protected readonly separator: string = '-';
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private previous = '';
  private revalidate?: () => void;

  ngOnChanges(): void {
    this.revalidate?.();
  }

  ngAfterViewInit(): void {
    queueMicrotask(() => this.format({ target: this.field })); // the form fills the field in this very pass
  }

  validate(control: AbstractControl): ValidationErrors | null {
    const countries = [this.countries].flat();
    return !countries.length || isPostalCode(String(control.value ?? ''), countries) ? null : { pattern: true };
  }

  registerOnValidatorChange(revalidate: () => void): void {
    this.revalidate = revalidate;
  }

  protected format(event: Pick<Event, 'target'>): void {
    // Asked for only now: the control itself needs this validator to be built.
    const { control } = this.injector.get(NgControl, null, { optional: true, self: true }) ?? {};
    formatField(event, control, (...parts) => formatPostalCode(parts.join(''), this.previous, this.separator));
    this.previous = this.field.value;
  }
}
