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
import { BehaviorSubject, type Subscription, timer } from 'rxjs';
import { settingsStore } from '../../../core/settings/settings-store';
import { KioskKeyboardComponent } from './kiosk-keyboard-component';
import { type KeyboardLayout, shifted } from './keyboard-layouts';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Milliseconds between two looks for new fields. */
const SCAN_GAP = 3000;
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
  private scans?: Subscription;

  /** Whether a field has the focus. */
  readonly active = this.inputActive.asObservable();
  lastFocusedElement: Field | null = null;
  /** The fields of the page, in its order. */
  activeInputs: Field[] = [];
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
    this.scans = timer(0, SCAN_GAP).subscribe(() => this.findFields());
  }

  ngOnDestroy(): void {
    this.killSubs();
  }

  /** Fields that appear from now on get no keyboard. */
  killSubs(): void {
    this.scans?.unsubscribe();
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

  private findFields(): void {
    this.activeInputs = [...document.querySelectorAll<Field>('input, textarea')];
    for (const field of this.activeInputs.filter(takesText)) {
      // The same listener again has no effect.
      field.addEventListener('focus', this.addFocusListener);
      field.addEventListener('blur', this.addBlurListener);
    }
  }

  private readonly addFocusListener = ({ target }: Event): void => {
    const field = target as Field;
    if (field !== this.lastFocusedElement) {
      const begins = field.type !== 'tel' && !field.value;
      this.layout.set(field.type === 'tel' ? 'numeric' : begins ? 'shift' : 'default');
      if (begins) this.lastKeyPressed = '{shift}'; // a capital, then small letters
    }
    this.lastFocusedElement = field;
    this.inputActive.next(true);
    setTimeout(() => field.scrollIntoView({ behavior: 'smooth', block: 'center' }), SCROLL_DELAY);
  };

  private readonly addBlurListener = ({ target }: Event): void => {
    const field = target as Field;
    const trimmed = field.value.trim();
    if (trimmed !== field.value) write(field, trimmed);
    this.inputActive.next(false);
  };

  private fieldAfter(field: Field): Field | undefined {
    const others = this.activeInputs.slice(this.activeInputs.indexOf(field) + 1);
    return others.find((other) => other.form === field.form && !other.disabled && other.checkVisibility());
  }

  /** On to the next text field of the form; from the last one, the form is sent. */
  private enter(field: Field): void {
    const next = this.fieldAfter(field);
    if (next && takesText(next)) return this.leave(field, next);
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
function takesText(field: Field): boolean {
  const isText = !/^(checkbox|radio|range|file|submit|button)$/.test(field.type);
  return isText && !field.readOnly && field.name !== 'quantity-selector-value';
}

/** Sets the value and tells the page's forms. */
function write(field: Field, value: string): void {
  field.value = value;
  for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true, cancelable: true }));
}
