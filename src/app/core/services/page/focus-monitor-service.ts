import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';

/**
 * Tells styles how the focus came to where it is: the body's attribute `data-focus-origin` is "keyboard", "mouse", "touch"
 * or "program", and absent while nothing has the focus. `data-by-key` is there while the guest presses keys, and neither
 * points nor scrolls.
 */
@Injectable({ providedIn: 'root' })
export class FocusMonitorService {
  /** What moves the focus right now. */
  origin = 'program';

  constructor() {
    const { body } = inject(DOCUMENT);
    const listening = new AbortController();
    const listen = <K extends keyof HTMLElementEventMap>(name: K, handle: (event: HTMLElementEventMap[K]) => void) =>
      body.addEventListener(name, handle, { capture: true, passive: true, signal: listening.signal });
    const comesBy = (device: string) => {
      this.origin = device;
      setTimeout(() => (this.origin = 'program')); // the focus moves with the event or not at all
    };

    listen('keydown', () => comesBy('keyboard'));
    listen('pointerdown', ({ pointerType }) => comesBy(pointerType === 'mouse' ? 'mouse' : 'touch'));
    listen('keydown', ({ key }) => /^(Enter| )$/.test(key) && body.toggleAttribute('data-by-key', true));
    for (const other of ['pointerdown', 'wheel'] as const) listen(other, () => body.removeAttribute('data-by-key'));
    listen('focusin', () => (body.dataset['focusOrigin'] = this.origin));
    listen('focusout', () => delete body.dataset['focusOrigin']);
    inject(DestroyRef).onDestroy(() => listening.abort());
  }
}
