import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CoreSharedModule } from './core-shared-module';
import { CustomComponentsModule } from './custom-components-module';

/** The platform's and the brand's parts together. No page uses it. */
@NgModule({ exports: [CoreSharedModule, CustomComponentsModule, RouterModule] })
export class CustomSharedModule {}
