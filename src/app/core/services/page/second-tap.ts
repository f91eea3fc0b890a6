/** Milliseconds between the halves of a double tap, and pixels: fingers don't hit the same point twice. */
const PAUSE = 400;
const NEAR = 24;
const LAYERS = '.ion-page, ion-modal, ion-popover, [role=dialog]';

/**
 * The second half of a double tap presses nothing that has only just appeared under the finger: not on a new page or dialog,
 * nor in the place of a control that went with the first half. A tap elsewhere, one on what was there already, keys and
 * scripts wait for nothing.
 */
export function ignoreSecondTaps(): void {
  let first = { at: 0, x: 0, y: 0, layer: null as Element | null, control: null as Element | null };
  const judge = (tap: MouseEvent): void => {
    if (!tap.detail) return; // a key or a script
    const { timeStamp: at, clientX: x, clientY: y } = tap;
    const [layer, control] = [LAYERS, 'a, button'].map((kind) => (tap.target as Element).closest(kind));
    // Browsers count the clicks of a mouse, but not all of them those of a finger.
    const isMouse = (tap as Partial<PointerEvent>).pointerType === 'mouse';
    const isQuick = !isMouse && at - first.at < PAUSE && Math.hypot(x - first.x, y - first.y) < NEAR;
    const isNew = layer !== first.layer || first.control?.isConnected === false;
    if (isNew && (tap.detail > 1 || isQuick)) {
      tap.preventDefault();
      tap.stopImmediatePropagation();
    } else {
      first = { at, x, y, layer, control };
    }
  };
  document.addEventListener('click', judge, { capture: true });
}
