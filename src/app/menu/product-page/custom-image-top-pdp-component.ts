/*
 * A product view that relies on ProductDetailBase for its data, form and adding, and brings its
 * own template, styles and stage colour. FormsModule is imported for the template's form fields,
 * and AddBarComponent can take this view as its layout. The view's own sheet follows the shared
 * closed-layouts one, so it can override those rules at equal specificity.
 */
import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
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

/** A product with a word for the kitchen: texts and picture above the options, special instructions below them. */
@Component({
  selector: 'app-custom-image-top-pdp',
  imports: [
    MenuPictureDirective,
    AddBarComponent,
    BusyDirective,
    CustomNutritionalInfoComponent,
    FormsModule,
    LayoutFormComponent,
    RouterLink,
    StoreCurrencyPipe,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-image-top-pdp-component.html',
  styleUrls: ['./closed-layouts.scss', './custom-image-top-pdp-component.scss'],
})
export class CustomImageTopPdpComponent extends ProductDetailBase {
  /**
   * Depends on the inherited selectedCategory and selectedMenu alone; nothing is cached, so a
   * newly selected menu is reflected at the next read.
   */
  get stage(): string {
    return stageColor(this.selectedCategory, this.selectedMenu);
  }
}
