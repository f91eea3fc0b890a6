import { Component } from '@angular/core';
import { ConfirmDeliveryBase } from './confirm-delivery-base';

/** Draws nothing: what the guest sees is the brand's. */
@Component({ selector: 'app-confirm-delivery', template: '' })
export class ConfirmDeliveryComponent extends ConfirmDeliveryBase {}
