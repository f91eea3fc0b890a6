/*
 * Passes on everything `CoreSharedModule` exports, under a second name.
 */
import { NgModule } from '@angular/core';
import { CoreSharedModule } from './core-shared-module';

@NgModule({ exports: [CoreSharedModule] })
export class CoreOrderDetailsModule {}
