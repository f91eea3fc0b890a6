/*
 * Serves the toolkit page at the root of its module and at "toolkit" below it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { environment } from '../../../core/settings/environment';
import { DevOnlyGuard } from '../guards/dev-only-guard';
import { DevUiToolkitComponent } from './dev-ui-toolkit-component';

/**
 * Shared by both routes, so component, guard and title stay the same at either address.
 */
const page = {
  component: DevUiToolkitComponent,
  canActivate: [DevOnlyGuard],
  data: { title: `UI Toolkit  | ${environment.vendorName}` },
};

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', ...page },
      { path: 'toolkit', ...page },
    ]),
  ],
})
export class DevRoutingModule {}
