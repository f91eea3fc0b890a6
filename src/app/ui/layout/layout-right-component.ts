import { Component } from '@angular/core';

/** The page of signing in and up: its content in a column at the right, a picture beside it where there is room. */
@Component({
  selector: 'app-layout-right',
  template: `
    <div class="art"></div>
    <div class="content">
      <div class="awning"></div>
      <div class="column"><ng-content /></div>
      <div class="peek"></div>
    </div>
  `,
  styleUrl: './layout-right-component.scss',
})
export class LayoutRightComponent {}
