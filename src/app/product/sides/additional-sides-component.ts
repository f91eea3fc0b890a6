import { Component } from '@angular/core';
import { AdditionalSidesModalBase } from './additional-sides-modal-base';

/** Draws nothing: what the guest sees is the brand's. */
@Component({ selector: 'app-additional-sides', template: '' })
export class AdditionalSidesComponent extends AdditionalSidesModalBase {}
