import { type AfterViewInit, Component, type ElementRef, Input, ViewChild, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Product } from '../../core/models/menu/product';
import { ProductClickedEvent } from '../../core/models/events/product-clicked-event';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';

/** Asks the guest who looks at a single item whether they want its combo. */
@Component({
  selector: 'app-custom-disruptive-upsell',
  imports: [MenuPictureDirective, SvgIconComponent, TranslatePipe],
  template: `
    <button type="button" class="close" aria-label="Close dialog" (click)="dismissModal(false)">
      <svg type="close-16"></svg>
    </button>
    <span class="stage"><img appMenuPicture [src]="getProductImage()" [alt]="product.name || 'Upsell product'" /></span>
    <div class="dialog-body">
      <h2 #heading id="disruptive-upsell-title" tabindex="-1">{{ 'ComboUpsell.disruptive_heading' | translate }}</h2>
      <p id="disruptive-upsell-desc">{{ 'ComboUpsell.disruptive_description' | translate }}</p>
      <button type="button" class="btn--primary" (click)="linkToUpsell()">
        {{ 'ComboUpsell.disruptive_primary_text' | translate }}
      </button>
      <button type="button" class="btn--secondary" (click)="closeClick()">
        {{ 'ComboUpsell.disruptive_secondary_text' | translate }}
      </button>
    </div>
  `,
  styleUrl: './custom-disruptive-upsell-component.scss',
  host: { class: 'dialog' },
})
export class CustomDisruptiveUpsellComponent implements AfterViewInit {
  /** The page that opens it may be gone, with another dialog on top, when it closes. */
  static readonly ID = 'combo-upsell';

  private readonly router = inject(Router);
  private readonly modalController = inject(ModalController);
  private readonly eventStateActions = inject(EventStateActions);

  /** The combo. */
  @Input({ required: true }) product!: Product;
  /** The single item whose page is open. */
  @Input({ required: true }) categoryProduct!: Product;
  /** Address of the combo's page. */
  @Input({ required: true }) linkOut = '';
  /** Put in front of the menu's image files. */
  @Input() imagePath: string | undefined;

  @ViewChild('heading') private readonly heading!: ElementRef<HTMLElement>;

  /** Screen readers begin with the question. Earlier, the dialog is still hidden and can't take the focus. */
  ngAfterViewInit(): void {
    const heading = this.heading.nativeElement;
    heading.closest('ion-modal')?.addEventListener('ionModalDidPresent', () => heading.focus(), { once: true });
  }

  getProductImage(mobile = false): string | undefined {
    const { categorymobileimagefilename, imagefilename } = this.product;
    const file = (mobile && categorymobileimagefilename) || imagefilename;
    return file ? `${this.imagePath ?? ''}${file}` : settingsStore.emptyProductImage;
  }

  /** Yes: the combo's page then knows that it replaces the single item. */
  async linkToUpsell(): Promise<void> {
    this.report('YES, PLEASE!');
    const { product } = this;
    this.eventStateActions.productClicked(
      new ProductClickedEvent({ categoryProduct: product, list: product.category?.name }),
    );
    await this.router.navigateByUrl(this.linkOut, { state: { isFromDisruptiveUpsellModal: true } });
    this.close();
  }

  closeClick(): void {
    this.report('NO THANKS');
    this.close();
  }

  dismissModal(data: unknown): void {
    this.report('CLOSE');
    this.close(data);
  }

  private close(data?: unknown): void {
    this.modalController.dismiss(data, undefined, CustomDisruptiveUpsellComponent.ID).catch(() => false); // gone with its page
  }

  private report(interaction: string): void {
    const { name, category } = this.categoryProduct;
    const params = { interaction, item_name: name, category_name: category?.name };
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'combo_popup_modal', params }));
  }
}
