import { Component } from '@angular/core';
import { CurbsideInfoBase } from './curbside-info-base';

/** Draws nothing: what the guest sees is the brand's. */
@Component({ selector: 'app-curbside-info', template: '' })
export class CurbsideInfoComponent extends CurbsideInfoBase {}
