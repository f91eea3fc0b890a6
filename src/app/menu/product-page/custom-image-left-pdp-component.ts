/*
 * A product view that takes its form, selection and adding from ProductDetailBase and contributes
 * only its layout and stage colour. Being a ProductDetailBase, it can serve as the layout of
 * AddBarComponent. The shared closed-layouts sheet is listed before the view's own, so at equal
 * specificity the own rules win.
 */
import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { ProductDetailBase } from '../../product/form/product-detail-base';
import { CustomNutritionalInfoComponent } from '../../product/notices/custom-nutritional-info-component';
import { MenuPictureDirective } from '../../ui/directives/menu-picture-directive';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { StoreCurrencyPipe } from '../../ui/currency/store-currency-pipe';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { stageColor } from '../../core/models/menu/listed-categories';
import { AddBarComponent } from './add-bar-component';
import { LayoutFormComponent } from './layout-form-component';

/** A product whose picture tells the most, such as a coffee: picture at the left, options at the right. */
@Component({
  selector: 'app-custom-image-left-pdp',
  imports: [
    MenuPictureDirective,
    AddBarComponent,
    BusyDirective,
    CustomNutritionalInfoComponent,
    LayoutFormComponent,
    RouterLink,
    StoreCurrencyPipe,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-image-left-pdp-component.html',
  styleUrls: ['./closed-layouts.scss', './custom-image-left-pdp-component.scss'],
})
export class CustomImageLeftPdpComponent extends ProductDetailBase {
  /**
   * Worked out anew at each read from the current category and menu, so it follows a change of
   * either without being reset.
   */
  get stage(): string {
    return stageColor(this.selectedCategory, this.selectedMenu);
  }
}
