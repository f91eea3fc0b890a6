import { Component, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type AnimationOptions, AnimationComponent } from '../animation/animation-component';

/** Covers the window while something is saved or sent: the brand's burger stacks itself. */
@Component({
  selector: 'default-busy',
  imports: [AnimationComponent],
  template: `
    <div class="c-busy-loader" role="status">
      <app-animation [options]="options" /><span class="sr-only">{{ loadingMessage }}</span>
    </div>
  `,
  styles: `
    :host {
      position: fixed;
      z-index: 9999;
      inset: 0;
    }

    .c-busy-loader {
      display: flex;
      height: 100%;
      background: color-mix(in srgb, var(--color-off-white) 90%, transparent);
    }

    app-animation {
      width: 176px;
      height: 176px;
      margin: auto;
    }
  `,
})
export class CustomDefaultBusyComponent {
  /** Most waits are over before the burger could be seen, and setting it up would make them longer. */
  readonly options: AnimationOptions = { path: './assets/lottie/tarvos-loading.json', delay: 400 };
  readonly loadingMessage: string = inject(TranslateService).instant('Common.Labels.loading_message');
}
