import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { AuthenticatedGuard } from '../../core/flows/guards/authenticated-guard';
import { environment } from '../../core/settings/environment';

/** The account's home asks for what the profile lacks, and has an address of its own for that. */
const pages: Routes = ['', 'complete-profile'].map((path) => ({
  path,
  pathMatch: 'full',
  loadComponent: () =>
    import('../profile/custom-complete-profile-component').then((file) => file.CustomCompleteProfileComponent),
  canActivate: [AuthenticatedGuard],
  data: { title: `My Orders  | ${environment.vendorName}`, metatags: { robots: '' } },
}));

@NgModule({ imports: [RouterModule.forChild(pages)] })
export class AccountHomeRoutingModule {}
