import { NgModule } from '@angular/core';
import { SiwaButtonComponent } from './siwa-button-component';

@NgModule({ imports: [SiwaButtonComponent], exports: [SiwaButtonComponent] })
export class SiwaModule {}
