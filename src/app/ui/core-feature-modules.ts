import { NgModule } from '@angular/core';
import { CoreSharedModule } from './core-shared-module';

// The platform's parts once more, under a name for each feature area. No page of this brand uses them.

@NgModule({ exports: [CoreSharedModule] })
export class CoreAccountModule {}

@NgModule({ exports: [CoreSharedModule] })
export class CoreCheckoutModule {}

@NgModule({ exports: [CoreSharedModule] })
export class CoreOrderDetailsModule {}

@NgModule({ exports: [CoreSharedModule] })
export class CoreProductModule {}
