import { CommonModule } from '@angular/common';
import { NgModule } from '@angular/core';
import { FormsModule, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertComponent } from './alert/alert-component';
import { BusyDirective, BusyTemplate } from './busy/busy-directive';
import { DefaultBusyComponent } from './busy/default-busy-component';
import { CmsDataDirective } from './directives/cms-data-directive';
import { Ga4EventDirective } from './directives/ga4-event-directive';
import { ZipCodeDirective } from './directives/zip-code-directive';
import { SvgIconComponent } from './icon/svg-icon-component';

const parts = [
  CommonModule,
  FormsModule,
  ReactiveFormsModule,
  TranslatePipe,
  AlertComponent,
  BusyDirective,
  CmsDataDirective,
  Ga4EventDirective,
  SvgIconComponent,
  ZipCodeDirective,
];

/** The platform's small parts in one import. No page of this brand uses it: each imports the single ones that it shows. */
@NgModule({
  imports: parts,
  exports: parts,
  providers: [{ provide: BusyTemplate, useValue: DefaultBusyComponent }],
})
export class CoreSharedModule {}
