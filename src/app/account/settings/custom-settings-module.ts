/*
 * Maps the empty child path to the settings page, so a parent route can load it lazily.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CustomSettingsComponent } from './custom-settings-component';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CustomSettingsComponent }])] })
export class CustomSettingsModule {}
