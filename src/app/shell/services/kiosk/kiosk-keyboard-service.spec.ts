/*
 * Works the keyboard the way a guest does: a field gets the focus, drawn keys receive pointerdown,
 * and the tests read the field's value, the focused element and the emitted state. The service's
 * key handling is not called directly, so a key must be on the layout shown at that moment. The
 * page is filled before the service starts, since starting appends the keyboard to the body.
 */
import { TestBed } from '@angular/core/testing';
import { settingsStore } from '../../../core/settings/settings-store';
import { KioskKeyboardService } from './kiosk-keyboard-service';

describe('the keyboard of the kiosk', () => {
  let service: KioskKeyboardService;
  const field = (name: string) => document.querySelector<HTMLInputElement>(`[name=${name}]`)!;
  const layout = () => document.querySelector('app-kiosk-keyboard .key')!.textContent;
  // Looks up each key anew and redraws after it, because a press can swap the layout: after "A" in
  // an empty field only small letters are left. A key that the current layout lacks throws, so the
  // sequence also checks the layouts.
  const press = (...keys: string[]) => {
    for (const key of keys) {
      const found = [...document.querySelectorAll<HTMLElement>('.key')].find(({ dataset }) => dataset['key'] === key);
      if (!found) throw new Error(`no key ${key}`);
      found.dispatchEvent(new Event('pointerdown'));
      TestBed.tick();
    }
  };
  const tap = (name: string) => {
    field(name).focus();
    TestBed.tick();
  };

  beforeEach(() => {
    // Focus schedules a scroll 350 ms later; no test advances the fake clock, so it does not run.
    vi.useFakeTimers();
    settingsStore.useCustomKioskKeyboard = true;
    Element.prototype.checkVisibility ??= () => true; // jsdom draws nothing
    document.body.innerHTML = `
      <button id="menu">Menu</button>
      <form id="contact">
        <input name="first"><input name="phone" type="tel"><input name="zip" maxlength="5" value="1234">
        <textarea name="text"></textarea><input name="news" type="checkbox"><button>Send</button>
      </form>
      <input name="search">`;
    service = TestBed.inject(KioskKeyboardService);
    service.initializeKioskKeyboard();
  });
  afterEach(() => {
    vi.useRealTimers();
    settingsStore.useCustomKioskKeyboard = false;
  });

  it('begins with a capital, keeps capitals when locked, and counts for a telephone', () => {
    tap('first');
    // The field opens as if shift had been pressed, so only "A" is a capital; after the lock, "C"
    // leaves the layout as it is. The two spaces stay until {tab} blurs the field, which trims it.
    press('A', 'b', '{lock}', 'C', 'D', '{lock}', 'e', '{bksp}', '{space}', '{space}');
    expect(field('first').value).toBe('AbCD  ');
    press('{tab}');
    expect(field('first').value).toBe('AbCD');
    expect(document.activeElement).toBe(field('phone'));
    press('5', '{shift}', '+', '5');
    expect(field('phone').value).toBe('5+5');
  });

  it.each([
    ['inputmode="numeric"', '1'],
    ['inputmode="decimal"', '.'],
    ['type="email"', 'q'],
    ['', 'Q'],
  ])('is there at once for a new field with [%s], and offers "%s"', (attributes, key) => {
    document.querySelector('form')!.insertAdjacentHTML('beforeend', `<input name="late" ${attributes}>`);
    tap('late');
    press(key);
    expect(field('late').value).toBe(key);
  });

  it('respects the length of a field, and tells the page’s forms', () => {
    const told: string[] = [];
    field('zip').addEventListener('input', () => told.push(field('zip').value));
    tap('zip');
    // Four of five characters are taken, so ".com" is cut to "." and "x" finds no room: nothing is
    // written and no second event follows.
    press('.com', 'x');
    expect(told).toEqual(['1234.']);
  });

  it('sends the form of the last field with Enter, whatever other buttons stand on the page', () => {
    const pressed: string[] = [];
    document.addEventListener('click', (event) => pressed.push((event.target as Element).textContent), { once: true });
    document.querySelector('form')!.addEventListener('submit', (event) => event.preventDefault());
    tap('zip');
    press('{enter}');
    expect(document.activeElement).toBe(field('text'));
    // The next field is a checkbox, which takes no text, so Enter clicks the form's own button
    // instead of moving on.
    press('H', 'i', '{enter}');
    expect(pressed).toEqual(['Send']);

    tap('search');
    press('{enter}');
    expect(document.activeElement).toBe(document.body);
    expect(pressed).toEqual(['Send']);
  });

  it('shows while a field has the focus', () => {
    const shown: boolean[] = [];
    service.active.subscribe((active) => shown.push(active));
    tap('first');
    expect(document.querySelector('app-kiosk-keyboard')!.className).toContain('show');
    field('first').blur();
    expect(shown).toEqual([false, true, false]);
    // The field is still empty, so the capitals stay up, and their first key is "~".
    expect(layout()).toBe('~');
  });
});
