import {
  ApplicationRef,
  EnvironmentInjector,
  Injectable,
  type OnDestroy,
  createComponent,
  inject,
  inputBinding,
  outputBinding,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, Subscription, filter, fromEvent, map } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { KioskKeyboardComponent } from './kiosk-keyboard-component';
import { type KeyboardLayout, layoutFor, shifted } from './keyboard-layouts';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Milliseconds until the page has made room for the keyboard. */
const SCROLL_DELAY = 350;

/** Types into the app's text fields with the keyboard on the kiosk's screen, since a kiosk has no other. */
@Injectable({ providedIn: 'root' })
export class KioskKeyboardService implements OnDestroy {
  private readonly applicationRef = inject(ApplicationRef);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly layout = signal<KeyboardLayout>('default');
  private readonly inputActive = new BehaviorSubject(false);
  private readonly shown = toSignal(this.inputActive, { requireSync: true });
  private readonly subs = new Subscription();
  /** A field that leaves the screen with the focus tells nobody; only its size does. */
  private readonly vanishing = new ResizeObserver(() => {
    if (!this.lastFocusedElement?.checkVisibility()) this.putAway();
  });

  /** Whether a field has the focus. */
  readonly active = this.inputActive.asObservable();
  lastFocusedElement: Field | null = null;
  private lastKeyPressed = '';

  /** Call it once. */
  initializeKioskKeyboard(): void {
    if (!settingsStore.useCustomKioskKeyboard) return;
    const keyboard = createComponent(KioskKeyboardComponent, {
      environmentInjector: this.environmentInjector,
      bindings: [
        inputBinding('layout', this.layout),
        inputBinding('shown', this.shown),
        outputBinding<string>('pressed', (key) => this.onKeyPress(key)),
      ],
    });
    this.applicationRef.attachView(keyboard.hostView);
    document.body.append(keyboard.location.nativeElement);
    const fields = (name: string) =>
      fromEvent(document, name).pipe(
        map(({ target }) => target),
        filter(takesText),
      );
    this.subs.add(fields('focusin').subscribe((field) => this.addFocusListener(field)));
    this.subs.add(fields('focusout').subscribe((field) => this.addBlurListener(field)));
    if (takesText(document.activeElement)) this.addFocusListener(document.activeElement);
  }

  ngOnDestroy(): void {
    this.killSubs();
  }

  /** No field gets the keyboard from now on. */
  killSubs(): void {
    this.subs.unsubscribe();
    this.putAway();
  }

  onKeyPress(key: string): void {
    const isOneCapital = this.lastKeyPressed === '{shift}' && this.layout().toLowerCase().endsWith('shift');
    this.lastKeyPressed = key;
    if (key === '{shift}' || key === '{lock}' || isOneCapital) this.layout.update((layout) => shifted[layout]);

    const field = this.lastFocusedElement;
    if (!field) return;
    if (key === '{bksp}') write(field, field.value.slice(0, -1));
    else if (key === '{tab}') this.leave(field, this.fieldAfter(field));
    else if (key === '{enter}') this.enter(field);
    else if (key === '{space}') this.onChange(' ');
    else if (!/^\{\w+\}$/.test(key)) this.onChange(key);
  }

  /** Adds the text at the field's end, as far as it has room. */
  onChange(text: string): void {
    const field = this.lastFocusedElement;
    if (!field) return;
    const room = field.maxLength < 0 ? text.length : field.maxLength - field.value.length;
    if (room > 0) write(field, field.value + text.slice(0, room));
  }

  private addFocusListener(field: Field): void {
    if (field !== this.lastFocusedElement) {
      this.layout.set(layoutFor(field));
      this.lastKeyPressed = this.layout() === 'shift' ? '{shift}' : ''; // a capital, then small letters
    }
    // One keyboard at a time. Frames of other origins, which ours can't type into, keep that of the system.
    field.setAttribute('virtualkeyboardpolicy', 'manual');
    this.lastFocusedElement = field;
    this.vanishing.observe(field);
    this.inputActive.next(true);
    setTimeout(() => field.scrollIntoView({ behavior: 'smooth', block: 'center' }), SCROLL_DELAY);
  }

  private addBlurListener(field: Field): void {
    const trimmed = field.value.trim();
    if (trimmed !== field.value) write(field, trimmed);
    this.putAway();
  }

  private putAway(): void {
    this.vanishing.disconnect();
    this.inputActive.next(false);
  }

  private fieldAfter(field: Field): Field | undefined {
    const fields = [...document.querySelectorAll<Field>('input, textarea')];
    const others = fields.slice(fields.indexOf(field) + 1);
    return others.find((other) => other.form === field.form && !other.disabled && other.checkVisibility());
  }

  /** On to the next text field of the form; from the last one, the form is sent. */
  private enter(field: Field): void {
    const next = this.fieldAfter(field);
    if (takesText(next)) return this.leave(field, next);
    this.leave(field);
    const { form } = field;
    const button = form?.querySelector<HTMLElement>('[type=submit], button:not([type])');
    if (button) button.click();
    else form?.requestSubmit();
  }

  private leave(field: Field, next?: Field): void {
    field.blur();
    next?.focus();
  }
}

/** Quantities have buttons of their own, and typing would change what a box or a radio button stands for. */
function takesText(field: unknown): field is Field {
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return false;
  const isText = !/^(checkbox|radio|range|file|submit|button)$/.test(field.type);
  return isText && !field.readOnly && field.name !== 'quantity-selector-value';
}

/** Sets the value and tells the page's forms. */
function write(field: Field, value: string): void {
  field.value = value;
  for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true, cancelable: true }));
}
