/*
 * Maps the empty child path to `CustomScanReceiptPageComponent`, so the route that loads this
 * module decides the URL.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomScanReceiptPageComponent } from './custom-scan-receipt-page-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomScanReceiptPageComponent }])] })
export class CustomScanReceiptModule {}
