import { Component } from '@angular/core';
import { PunchhRewardDetailsBase } from './punchh-reward-details-base';

/** Draws nothing: what the guest sees is the brand's. */
@Component({ selector: 'app-punchh-reward-details', template: '' })
export class PunchhRewardDetailsComponent extends PunchhRewardDetailsBase {}
