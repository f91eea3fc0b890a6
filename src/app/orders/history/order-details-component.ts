import { Component } from '@angular/core';
import { OrderDetailsBase } from './order-details-base';

/** Draws nothing: what the guest sees is the brand's. */
@Component({ selector: 'app-order-details', template: '' })
export class OrderDetailsComponent extends OrderDetailsBase {}
