import { Component } from '@angular/core';
import { PunchhScanModalBase } from './punchh-scan-modal-base';

/** Has no scanner of its own, and says so at once; a brand with a scan screen brings it. */
@Component({ selector: 'app-punchh-scan-modal', template: '' })
export class PunchhScanModalComponent extends PunchhScanModalBase {}
