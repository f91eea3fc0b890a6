import { Directive, EventEmitter, Input, Output } from '@angular/core';
import type { Address } from '../../core/models/places/address';

/** One of the guest's saved addresses. */
@Directive()
export abstract class AddressCardBase {
  @Input() address?: Address | null;
  @Input() active = false;
  @Input() selectButtonText?: string | null;

  /** The address once it is the active one, null when it no longer is. */
  @Output() readonly activeAddressChange = new EventEmitter<Address | null | undefined>();
  @Output() readonly activeAddressConfirmed = new EventEmitter<Address | null | undefined>();

  toggleActive(): void {
    this.active = !this.active;
    this.activeAddressChange.emit(this.active ? this.address : null);
  }

  useAddress(): void {
    this.activeAddressConfirmed.emit(this.address);
  }
}
