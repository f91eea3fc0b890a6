/*
 * Opens real Ionic dialogs through `DialogOpener` and checks how they end, what they are called,
 * where the focus goes and which one closes. Each test starts with a new `ion-app` that holds one
 * button, and with a history entry to go back from. Most tests follow one path: open, wait until
 * the dialog is presented, let something happen, then await the result and compare what is left in
 * the document.
 */
import { PlatformLocation } from '@angular/common';
import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { Subject } from 'rxjs';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { DialogHeadComponent } from './dialog-head-component';
import { DialogOpener, type DialogOptions } from './dialog-opener';
import { dialogScript } from './dialog-script';

@Component({ template: '<h2 id="title">Leave?</h2><p id="text">Your bag stays here.</p>' })
class QuestionComponent {}

@Component({ selector: 'app-close', template: `<button id="close" (click)="modals.dismiss('done')">Done</button>` })
class CloseComponent {
  /**
   * Called without an id, for which Ionic by itself picks the topmost dialog; the last test
   * expects the button's own dialog to close instead.
   */
  readonly modals = inject(ModalController);
}

/**
 * Puts the closing button one component deeper than the dialog's own content.
 */
@Component({ selector: 'app-form', imports: [CloseComponent], template: '<app-close />' })
class FormComponent {}

@Component({ imports: [DialogHeadComponent], template: '<app-dialog-head heading="Name" headingId="head" /><input />' })
class NameComponent {}

/**
 * Shared by all tests here; each `next` tells the opener that the guest has changed.
 */
const guestChanged = new Subject<void>();
const dialogs = () => [...document.querySelectorAll('ion-modal')];
/**
 * The given options come last, so a test can replace the component or any other default.
 */
const open = (options: Partial<DialogOptions> = {}) =>
  TestBed.inject(DialogOpener).open({ component: QuestionComponent, animated: false, ...options });
/**
 * Hears one presentation only, so it has to be called anew for each dialog and before that dialog
 * is presented.
 */
const presented = () => new Promise((done) => document.addEventListener('ionModalDidPresent', done, { once: true }));
const happenings = {
  Escape: () => document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' })),
  Back: () => TestBed.inject(PlatformLocation).back(),
  'a sign-out': () => guestChanged.next(),
  'a link': () => TestBed.inject(DialogOpener).leaveAll(),
};

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [provideInterfaceKit(), { provide: AppStateSelectors, useValue: { guestChanged } }],
  });
  // Gives Back an entry to leave; the step then stays within this page.
  TestBed.inject(PlatformLocation).pushState(null, '', '/menu');
  document.body.appendChild(document.createElement('ion-app')).innerHTML = '<button>Open</button>';
});

afterEach(() => document.querySelector('ion-app')?.remove());

// Each row names what happens, the dialog's options and the expected end. Rows that differ in one
// option show what it changes: `unskippable` holds against Escape and links, `outlastsGuest`
// against a sign-out but not a link.
it.each<[keyof typeof happenings, Partial<DialogOptions>, string]>([
  ['Escape', {}, 'closes'],
  ['Escape', { backdropDismiss: false }, 'closes'],
  ['Escape', { backdropDismiss: false, unskippable: true }, 'stays'],
  ['Back', { backdropDismiss: false }, 'is abandoned'],
  ['a sign-out', {}, 'is abandoned'],
  ['a sign-out', { outlastsGuest: true }, 'stays'],
  ['a link', { outlastsGuest: true }, 'is abandoned'],
  ['a link', { outlastsGuest: true, unskippable: true }, 'stays'],
])('on %s a dialog with %j %s, and the focus returns', async (happening, options, outcome) => {
  const button = document.querySelector('button')!;
  button.focus();
  const dismissal = open(options);
  await presented();

  happenings[happening]();
  // One turn of the timer lets a closing begin, so the answer below reaches only a dialog that has
  // stayed.
  await new Promise((done) => setTimeout(done));
  void dialogs()[0]?.dismiss('answer'); // too late for a dialog that closes already

  const { data, abandoned, gone } = await dismissal;
  // Data can only be the answer given above, hence "stays". Escape with no options gives neither
  // data nor `abandoned`, which reads as "closes".
  expect(data ? 'stays' : abandoned ? 'is abandoned' : 'closes').toBe(outcome);
  // The result may come before the dialog has left the document, so `gone` is awaited before
  // looking at what remains and at the focus.
  await gone;
  expect([dialogs(), document.activeElement]).toEqual([[], button]);
});

it('opens one dialog for two presses, named and described by its texts, and the next one afterwards', async () => {
  // The second round proves that a closed dialog doesn't block the next one.
  for (const answer of ['first', 'again']) {
    const dismissal = open({ htmlAttributes: { 'aria-labelledby': 'title', 'aria-describedby': 'text' } });
    // The second press is answered as abandoned while the first dialog is still on its way.
    expect(await open()).toMatchObject({ abandoned: true });
    await presented();
    expect(dialogs()).toHaveLength(1);
    // The element with the dialog role sits in the shadow root, where ids of the page's texts
    // can't be referenced. So the test expects the texts themselves as label and description.
    const { attributes } = dialogs()[0].shadowRoot!.querySelector('[role=dialog]')!;
    const texts = ['aria-label', 'aria-description'].map((name) => attributes.getNamedItem(name)?.value);
    expect(texts).toEqual(['Leave?', 'Your bag stays here.']);
    await dialogs()[0].dismiss(answer);
    expect((await dismissal).data).toBe(answer);
  }
});

it.each([
  ['its title', 'button', '#head'], // where the kit's focus trap puts a focus that comes from the page
  ['the field in which a guest types already', 'input', 'input'],
])('begins a dialog at %s', async (_where, focused, beginning) => {
  const dismissal = open({ component: NameComponent });
  const focus = () => document.querySelector<HTMLElement>(`ion-modal ${focused}`)!.focus();
  document.addEventListener('ionModalDidPresent', focus, { capture: true, once: true }); // before the dialog hears of it
  await presented();
  // In the first row the focus moves from the close button to the title; in the second it stays in
  // the field, so typing isn't interrupted.
  expect(document.activeElement).toBe(document.querySelector(`ion-modal ${beginning}`));
  await dialogs()[0].dismiss();
  await dismissal;
});

it('shows nothing to a guest who has left while the dialog was on its way', async () => {
  const dismissal = open();
  // Sent without waiting for the presentation, so the guest changes while the dialog is still
  // being prepared.
  guestChanged.next();
  expect(await dismissal).toMatchObject({ abandoned: true });
  expect(dialogs()).toEqual([]);
});

it.each([
  ['stays', 'the script'],
  ['presses Back', null],
])('has for a guest who %s while the script of a dialog loads: %s', async (guest, outcome) => {
  // The script arrives a timer turn later, so the Back below, sent in the same turn, always comes
  // first.
  const script = dialogScript(new Promise((loaded) => setTimeout(loaded, 0, 'the script')));
  if (guest === 'presses Back') window.dispatchEvent(new PopStateEvent('popstate'));
  expect(await script).toBe(outcome);
});

it.each([
  ['itself', CloseComponent],
  ['one of its parts', FormComponent],
])('leaves what lies on top alone when a dialog is closed by %s', async (_who, component) => {
  const below = open({ component });
  await presented();
  // Lies over the first dialog; its id tells the two apart at the end.
  void open({ id: 'question' });
  await presented();

  document.querySelector<HTMLElement>('#close')!.click();
  const { data, gone } = await below;
  await gone;
  // The answer belongs to the lower dialog, and the question above it is still open.
  expect([data, dialogs().map(({ id }) => id)]).toEqual(['done', ['question']]);
  await dialogs()[0].dismiss();
});
