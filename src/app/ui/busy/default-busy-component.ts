import { Component, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** Two dots that chase each other round a square, over whatever is busy. */
@Component({
  selector: 'default-busy',
  template: `
    <div class="sign" role="status" [attr.aria-label]="loadingMessage">
      <div class="square"><i></i><i></i></div>
    </div>
  `,
  styleUrl: './default-busy-component.scss',
})
export class DefaultBusyComponent {
  readonly loadingMessage: string = inject(TranslateService).instant('Common.Labels.loading_message');
}
