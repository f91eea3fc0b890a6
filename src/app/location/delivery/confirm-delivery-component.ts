import { Component } from '@angular/core';
import { ConfirmDeliveryBase } from './confirm-delivery-base';

/** The platform's dialog, which draws nothing. This brand opens `CustomConfirmDeliveryComponent` in its place. */
@Component({ selector: 'app-confirm-delivery', template: '' })
export class ConfirmDeliveryComponent extends ConfirmDeliveryBase {}
