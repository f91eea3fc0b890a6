import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CategoryService } from '../categories/category-service';
import { ScrollSpyService } from '../categories/scroll-spy-service';
import { CustomMenuCardGridLayoutComponent } from './custom-menu-card-grid-layout-component';

/** The pages of a store's menu. */
@NgModule({
  imports: [RouterModule.forChild([{ path: '', component: CustomMenuCardGridLayoutComponent }])],
  providers: [CategoryService, ScrollSpyService],
})
export class CustomMenuModule {}
