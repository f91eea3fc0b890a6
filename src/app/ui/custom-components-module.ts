/*
 * Bundles the brand's components, directive and pipe with the platform's shared module, and
 * decides which sign a busy part shows. `CoreSharedModule` brings its own provider of
 * `BusyTemplate`; the one given here wins, since a module's own providers take precedence over
 * those of its imports. Without it, pages that import this module would get the platform's dots.
 */
import { NgModule } from '@angular/core';
import { AnimationComponent } from './animation/animation-component';
import { BusyTemplate } from './busy/busy-directive';
import { CustomDefaultBusyComponent } from './busy/custom-default-busy-component';
import { CarouselComponent } from './carousel/carousel-component';
import { CustomDropdownComponent } from './category-dropdown/custom-dropdown-component';
import { CoreSharedModule } from './core-shared-module';
import { StoreCurrencyPipe } from './currency/store-currency-pipe';
import { CustomFooterComponent } from './footer/custom-footer-component';
import { ShowFooterDirective } from './footer/show-footer-directive';
import { CustomFormErrorComponent } from './form-error/custom-form-error-component';
import { CustomBreadcrumbsComponent } from './layout/custom-breadcrumbs-component';
import { LayoutRightComponent } from './layout/layout-right-component';

/**
 * Serves as imports and exports alike, so a part added here reaches every importer. Through
 * `CoreSharedModule` they also get `appBusy`, the form directives and the translate pipe.
 */
const parts = [
  AnimationComponent,
  CarouselComponent,
  CoreSharedModule,
  CustomBreadcrumbsComponent,
  CustomDropdownComponent,
  CustomFooterComponent,
  CustomFormErrorComponent,
  LayoutRightComponent,
  ShowFooterDirective,
  StoreCurrencyPipe,
];

/** The brand's parts in one import. No page uses it: each imports the single ones that it shows, and so loads no others. */
@NgModule({
  imports: parts,
  exports: parts,
  providers: [{ provide: BusyTemplate, useValue: CustomDefaultBusyComponent }],
})
export class CustomComponentsModule {}
