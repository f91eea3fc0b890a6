/*
 * Fills the common product page, whose template and styles it borrows, with a product of the
 * chain-wide menu. The base class finds the menu and the product; this class settles the layout
 * and the texts for search engines.
 */
import { Component } from '@angular/core';
import { PdpLayout } from '../../core/models/enumerations';
import { showsCatering } from '../../core/util/addresses/catering-site';
import { PRODUCT_PAGE_PARTS } from '../product-page/product-page-parts';
import { GlobalMenuProductPageBase } from './global-menu-product-page-base';

@Component({
  selector: 'app-custom-global-menu-product-layout',
  imports: PRODUCT_PAGE_PARTS,
  templateUrl: '../product-page/product-page.html',
  styleUrl: '../product-page/product-page.scss',
})
export class CustomGlobalMenuProductLayoutComponent extends GlobalMenuProductPageBase {
  override isCateringMenu = showsCatering();

  /** The other layouts are nothing without a form. */
  override setInnerMode(): void {
    super.setInnerMode();
    // Set after the base class has run, so that this layout stands whatever was chosen there.
    this.pdpLayout = PdpLayout.PRODUCT_IMAGE_RIGHT;
  }

  override setMetadata(): void {
    const { categoryProduct: product, selectedCategory: category } = this;
    // A product without a description ends the text after "today"-style wording about pickup or
    // delivery, with nothing appended.
    this.seoService.setCustomMetaData({
      title: `${product?.name} | ${category?.name?.toLowerCase()} | Tarvo's Grillhouse`,
      description: `Order ${product?.name} at ${this.environment.vendorName} for pickup or delivery. ${product?.description ?? ''}`,
    });
  }
}
