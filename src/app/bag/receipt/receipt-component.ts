import { Component } from '@angular/core';

/** A card with a torn, scalloped foot: the bag's bill, the checkout's, and that of a placed order. */
@Component({
  selector: 'app-receipt',
  template: `
    <ng-content />
    <div class="awning"></div>
  `,
  styleUrl: './receipt-component.scss',
})
export class ReceiptComponent {}
