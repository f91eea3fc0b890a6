import { Component } from '@angular/core';
import { ProductInfoModalBase } from './product-info-modal-base';

/** Draws nothing: what the guest sees is the brand's. */
@Component({ selector: 'product-details', template: '' })
export class ProductDetailsComponent extends ProductInfoModalBase {}
