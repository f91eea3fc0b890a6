import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { QuorvaStoreMap } from '../../core/contracts/store-map';
import { AlertContent } from '../../core/models/screens/alert-content';
import { Restaurant } from '../../core/models/stores/restaurant';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { AlertService } from './alert-service';
import { CustomAlertComponent } from './custom-alert-component';

describe('the app alert', () => {
  let state: unknown[][];
  let answers: [alert: string, answer: unknown][];
  const drawStoreMap = vi.fn();

  const raise = (title: string, more: Partial<AlertContent> = {}) => {
    // A button gives a boolean; the events of a closed or duplicate dialog are objects and are
    // noted as `dismissal`.
    const callback = (answer: unknown) => answers.push([title, typeof answer === 'boolean' ? answer : 'dismissal']);
    const content = new AlertContent({
      title,
      button: 'Yes',
      hasCloseButton: true,
      closeButton: 'No',
      callback,
      ...more,
    });
    return TestBed.inject(AlertService).constructAlertModal(content, CustomAlertComponent);
  };
  const titles = () =>
    [...document.querySelectorAll('ion-modal:not(.overlay-hidden) h2')].map((title) => title.textContent?.trim());
  // Compares the whole list, so a second visible dialog fails it just as a missing one does.
  const shows = (title: string) => vi.waitFor(() => expect(titles()).toEqual([title]), 5000);
  // Does nothing when no button has that label, so the tests wait with `shows` first.
  const press = (label: string) =>
    [...document.querySelectorAll<HTMLElement>('ion-modal button')]
      .find((button) => button.textContent?.trim() === label)
      ?.click();

  beforeEach(() => {
    state = [];
    answers = [];
    // Leaves out an absent argument, so a plain call is logged as `['confirmAlert']`.
    const note = (name: string) => (value?: unknown) => state.push(value === undefined ? [name] : [name, value]);
    const appStateActions = Object.fromEntries(
      ['confirmAlert', 'discardAlert', 'closeAlertModal', 'setFavoriteName'].map((name) => [name, note(name)]),
    );
    TestBed.configureTestingModule({
      providers: [
        provideInterfaceKit(),
        { provide: AppStateActions, useValue: appStateActions },
        { provide: AppStateSelectors, useValue: { guestChanged: NEVER } },
        { provide: QuorvaLocationService, useValue: {} },
        { provide: QuorvaStoreMap, useValue: drawStoreMap },
      ],
    });
    document.body.appendChild(document.createElement('ion-app'));
  });

  // Ionic attaches its dialogs to `ion-app`; removing it keeps the dialogs of one test out of the
  // queries of the next.
  afterEach(() => document.querySelector('ion-app')?.remove());

  it('keeps a question open while a message is raised, and gives each its own answer', async () => {
    const question = raise('Remove it?');
    const message = raise('Too late');
    await shows('Remove it?');

    press('No');
    await question;
    // One press gives two entries: the component reports the guest's answer, then the service
    // reports the dismissal to the same callback.
    expect(answers).toEqual([
      ['Remove it?', false],
      ['Remove it?', 'dismissal'],
    ]);

    await shows('Too late');
    press('Yes');
    await message;
    expect(answers.slice(2)).toEqual([
      ['Too late', true],
      ['Too late', 'dismissal'],
    ]);
  });

  it('shows the same alert once while it waits for its answer, and again afterwards', async () => {
    const first = raise('Update');
    // The wording equals that of the open alert, so the service answers the callback at once and
    // resolves with null without a dialog.
    expect(await raise('Update')).toBeNull();
    expect(answers).toEqual([['Update', 'dismissal']]);
    await shows('Update');
    press('Yes');
    await first;
    // Until the old dialog is off screen, `shows` below could mistake it for the new one.
    await vi.waitFor(() => expect(titles()).toEqual([]));

    const again = raise('Update');
    await shows('Update');
    press('Yes');
    // Even "Yes" ends as a dismissal: the component closes the dialog with `false`, and the
    // service reports "Closed with" only for truthy data.
    expect(await again).toMatch(/^Dismissed/);
  });

  it('hands over the name of a favourite before the confirmation', async () => {
    const alert = raise('Save', { hasFormField: true, button: 'Save' });
    await shows('Save');
    const field = document.querySelector<HTMLInputElement>('#fav-order-name')!;
    field.value = 'Friday night';
    // The form control takes over a typed value on this event; setting `value` alone would leave
    // it empty and the name invalid.
    field.dispatchEvent(new Event('input'));
    field.form!.requestSubmit();
    await alert;
    // Only the first three calls are compared, because the service closes the alert in the state
    // once more after the dismissal.
    expect(state.slice(0, 3)).toEqual([['setFavoriteName', 'Friday night'], ['confirmAlert'], ['closeAlertModal']]);
  });

  it('asks guests whether they are here with a map of the store, or its address alone', async () => {
    const store = new Restaurant({ id: 1001, name: 'Alder Street' });
    // Knows the store by the text `1001` alone, which shows that the id was cut from the alert's
    // name.
    TestBed.inject(QuorvaLocationService).location = (id) => Promise.resolve(id === '1001' ? store : undefined);
    const removeMap = vi.fn();
    // The first round gets a map and the function that removes it; the second fails, which must
    // leave the address and the question in place.
    drawStoreMap.mockResolvedValueOnce(removeMap).mockRejectedValueOnce(new Error('offline'));

    for (const hasMap of [true, false]) {
      const alert = raise('Here?', { name: 'are-you-here-1001' });
      const map = () => document.querySelector('ion-modal .map');
      await vi.waitFor(() => expect(map()?.textContent).toContain('Alder Street'), 2000);
      await vi.waitFor(() => expect(map()?.classList.contains('map--none')).toBe(!hasMap), 2000);
      await shows('Here?');
      press('Yes');
      await alert;
      // The first map goes when its component is destroyed. The second round has nothing to
      // remove, so the count stays at one.
      await vi.waitFor(() => expect(removeMap).toHaveBeenCalledOnce());
    }
  });

  it('shows what a server says as text', async () => {
    const alert = raise('Oops', { description: ['<img src=x onerror=run()>'] });
    await shows('Oops');
    // Had the text been parsed as markup, the image would leave no text content at all.
    expect(document.querySelector('ion-modal app-alert-text')?.textContent?.trim()).toBe('<img src=x onerror=run()>');
    press('Yes');
    await alert;
  });

  it('shows the markup of our own texts, also in a list', async () => {
    const alert = raise('Settings', {
      description: ['Turn on <strong>Location</strong>', 'And sound'],
      formatted: true,
    });
    await shows('Settings');
    const points = document.querySelectorAll('ion-modal app-alert-text li');
    expect([...points].map((point) => point.textContent)).toEqual(['Turn on Location', 'And sound']);
    press('Yes');
    await alert;
  });
});
