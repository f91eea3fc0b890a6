import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomMenuCardGridLayoutComponent } from './custom-menu-card-grid-layout-component';

/** The pages of a store's menu. */
@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomMenuCardGridLayoutComponent }])] })
export class CustomMenuModule {}
