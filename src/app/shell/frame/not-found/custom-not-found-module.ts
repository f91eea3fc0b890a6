import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { environment } from '../../../core/settings/environment';
import { CustomDefaultNotFoundComponent } from './custom-default-not-found-component';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        component: CustomDefaultNotFoundComponent,
        data: {
          title: `Page Not Found | ${environment.vendorName}`,
          metatags: { description: '', keywords: '' },
        },
      },
    ]),
  ],
})
export class CustomNotFoundModule {}
