import { Directive, Input, type OnInit, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import { AvailabilityService } from '../../product/availability/availability-service';

/** Asks guests who change the store about the lines that the new one can't sell. True: go on there without them. */
@Directive()
export abstract class ItemAvailabilityConfirmationBase implements OnInit {
  protected readonly modalController = inject(ModalController);
  protected readonly availabilityService = inject(AvailabilityService);

  @Input() invalids: BasketProduct[] = [];

  unavailablesToDisplay: string[] = [];

  ngOnInit(): void {
    this.getUnavailableItems();
  }

  getUnavailableItems(): void {
    this.unavailablesToDisplay = this.invalids.map(({ categoryProduct }) => withoutStar(categoryProduct?.name));
  }

  async submitDecision(goesOn: boolean): Promise<void> {
    await this.dismissModal(goesOn);
    this.availabilityService.locationIsClosed = false;
  }

  /** Without a result, the question stays unanswered. */
  async dismissModal(result?: boolean): Promise<void> {
    await this.modalController.dismiss(result).catch(() => false); // it is closed already
  }
}

/** The menu marks some names with a star, for a note that isn't in sight here. */
export function withoutStar(name?: string | null): string {
  return (name ?? '').replace('*', '');
}
