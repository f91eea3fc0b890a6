import { NgModule } from '@angular/core';
import { CustomProductCategoryComponent } from '../../product/serviceware/custom-product-category-component';
import { CustomImageLeftPdpComponent } from './custom-image-left-pdp-component';
import { CustomImageRightPdpComponent } from './custom-image-right-pdp-component';
import { CustomImageTopPdpComponent } from './custom-image-top-pdp-component';

const parts = [
  CustomImageLeftPdpComponent,
  CustomImageRightPdpComponent,
  CustomImageTopPdpComponent,
  CustomProductCategoryComponent,
];

/** The views of a product, for route modules of brands; they bring their own parts along. */
@NgModule({ imports: parts, exports: parts })
export class CustomProductDetailsModule {}
