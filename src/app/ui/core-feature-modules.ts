import { NgModule } from '@angular/core';
import { CoreSharedModule } from './core-shared-module';

// The platform's parts under the names that its feature areas know them by.

@NgModule({ exports: [CoreSharedModule] })
export class CoreAccountModule {}

@NgModule({ exports: [CoreSharedModule] })
export class CoreCheckoutModule {}

@NgModule({ exports: [CoreSharedModule] })
export class CoreOrderDetailsModule {}

@NgModule({ exports: [CoreSharedModule] })
export class CoreProductModule {}
