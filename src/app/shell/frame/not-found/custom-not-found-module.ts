/*
 * Maps the empty path below wherever it is mounted to the not-found page, after menuForLink has
 * had the chance to send the guest elsewhere.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { environment } from '../../../core/settings/environment';
import { menuForLink } from '../guards/page-of-link';
import { CustomDefaultNotFoundComponent } from './custom-default-not-found-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        component: CustomDefaultNotFoundComponent,
        canActivate: [menuForLink],
        data: {
          title: `Page Not Found | ${environment.vendorName}`,
          metatags: { description: '', keywords: '' },
        },
      },
    ]),
  ],
})
export class CustomNotFoundModule {}
