import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';

/**
 * Tells styles how the focus came to where it is: the body's attribute `data-focus-origin` is "keyboard", "mouse", "touch"
 * or "program", and absent while nothing has the focus. `data-by-key` is there from a press by key
 * until the guest points, scrolls or goes back.
 */
@Injectable({ providedIn: 'root' })
export class FocusMonitorService {
  /** What moves the focus right now. */
  origin = 'program';

  constructor() {
    const { body, defaultView } = inject(DOCUMENT);
    const listening = new AbortController();
    const listen = <K extends keyof HTMLElementEventMap>(name: K, handle: (event: HTMLElementEventMap[K]) => void) =>
      body.addEventListener(name, handle, { capture: true, passive: true, signal: listening.signal });
    const comesBy = (device: string) => {
      this.origin = device;
      setTimeout(() => (this.origin = 'program')); // the focus moves with the event or not at all
    };

    listen('keydown', () => comesBy('keyboard'));
    listen('pointerdown', ({ pointerType }) => comesBy(pointerType === 'mouse' ? 'mouse' : 'touch'));
    // Any other key may scroll, and so does Space but on a button.
    const presses = ({ key, target }: KeyboardEvent) =>
      key === 'Enter' || (key === ' ' && target instanceof HTMLButtonElement);
    listen('keydown', (event) => body.toggleAttribute('data-by-key', presses(event)));
    const endPress = () => body.removeAttribute('data-by-key');
    listen('pointerdown', endPress);
    listen('wheel', endPress);
    defaultView!.addEventListener('popstate', endPress, { signal: listening.signal }); // a page comes back as it was left
    listen('focusin', () => (body.dataset['focusOrigin'] = this.origin));
    listen('focusout', () => delete body.dataset['focusOrigin']);
    inject(DestroyRef).onDestroy(() => listening.abort());
  }
}
