/*
 * Puts the hub component at the empty path, so its address is that of the route which loads this
 * module, and passes title and keywords along as route data.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { environment } from '../../core/settings/environment';
import { CustomRecentComponent } from './custom-recent-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        component: CustomRecentComponent,
        data: { title: `Order Online | ${environment.vendorName}`, metatags: { keywords: environment.seoKeywords } },
      },
    ]),
  ],
})
export class CustomRecentRoutingModule {}
