/*
 * Bundles the two punchh dialogs; one list serves as imports and exports, so importing modules get
 * both.
 */
import { NgModule } from '@angular/core';
import { PunchhRewardDetailsComponent } from './punchh-reward-details-component';
import { PunchhScanModalComponent } from './punchh-scan-modal-component';

const parts = [PunchhRewardDetailsComponent, PunchhScanModalComponent];

/** The loyalty service's default dialogs. */
@NgModule({ imports: parts, exports: parts })
export class PunchhComponentsModule {}
