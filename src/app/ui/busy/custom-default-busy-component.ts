import { Component } from '@angular/core';
import { type AnimationOptions, AnimationComponent } from '../animation/animation-component';

/** Covers the whole screen while something is saved or sent: the brand's burger stacks itself. */
@Component({
  selector: 'default-busy',
  imports: [AnimationComponent],
  template: '<div class="c-busy-loader" role="status"><app-animation [options]="options" /></div>',
  styles: `
    .c-busy-loader {
      position: fixed;
      z-index: 9999;
      inset: 0;
      display: flex;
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
  readonly options: AnimationOptions = { path: './assets/lottie/tarvos-loading.json' };
}
