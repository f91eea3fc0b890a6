import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomLocationProductComponent } from './custom-location-product-component';

/** The page of a store's product. */
@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomLocationProductComponent }])] })
export class CustomProductModule {}
