/*
 * Drives the dialog for choosing sides through its drawn page, with a real product form behind it.
 * The open helper builds a small menu and returns the tools of the tests: press and settle move
 * the page on, buttons reads the slide that is not inert, and chosen reads the product's own
 * controls, not the copy that the dialog edits. So a press shows in buttons at once, but in chosen
 * only after Add or Continue. Fake timers have to be in place before open, since settle moves the
 * clock by hand.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { OptionGroup } from '../../core/models/menu/option-group';
import { Product } from '../../core/models/menu/product';
import { childrenOf } from '../form/form-controls';
import { ProductFormService } from '../form/product-form-service';
import { CustomAdditionalSidesComponent } from './custom-additional-sides-component';

const dismiss = vi.fn();
/**
 * Options and groups share one counter, as the dialog tells open levels and focus targets apart by
 * id. Arguments are built first, so inner ones get the lower numbers: Light 1, Kind 2, Ranch 3.
 */
let lastId = 0;
const option = (name: string, ...modifiers: object[]) => ({ id: ++lastId, name, modifiers });
const group = (description: string, ...options: object[]) => ({
  ...{ id: ++lastId, description, minselects: 1, maxselects: 1, mandatory: true, options },
});

/** A side, with a dressing where it is a salad, with its kind where that is ranch; or up to two of each, the first of them chosen. */
function open(ofOption = false, ofTwo = false) {
  TestBed.configureTestingModule({
    providers: [
      ...facadeProviders,
      provideTranslateService({ lang: 'en' }),
      { provide: ModalController, useValue: { dismiss } },
    ],
  });
  const Labels = {
    a11y_additional_sides_closed: 'Closed {{title}}',
    Add: 'Add',
    Back: 'Back',
    Cancel: 'Cancel',
    Continue: 'Continue',
  };
  TestBed.inject(TranslateService).setTranslation('en', { Common: { Labels } });
  const ranch = option('Ranch', group('Kind', option('Light')));
  const upgrades = { metadata: [{ key: 'upgrades-available', value: 'true' }] };
  // False spreads to nothing, which leaves exactly one choice per group. The limits for two must
  // be spread after those of group to replace them; Kind doesn't get them and still needs one.
  const rule = ofTwo && { mandatory: false, minselects: 0, maxselects: 2 };
  const side = new OptionGroup({
    ...group('Side', option('Salad', { ...group('Dressing', ranch), ...upgrades, ...rule }), option('Fries')),
    ...{ metadata: [{ key: 'layout', value: 'render-children-modal' }] },
    ...rule,
  });
  const productForm = TestBed.inject(ProductFormService).productForm(new Product({ id: 1 }), [side], true);
  const [sides] = childrenOf(productForm.productFormGroup);
  // Ticks Salad, Ranch and Light in turn and ends there, as Light has no group below it. This has
  // to come before the copy is made, so that the dialog starts with these choices.
  for (let level = ofTwo ? sides : undefined; level; level = childrenOf(childrenOf(level)[0])[0])
    childrenOf(level)[0].patchValue({ selected: true });
  const baseData = ofOption ? childrenOf(sides)[0] : sides;
  const fixture = TestBed.createComponent(CustomAdditionalSidesComponent);
  const inputs = { baseData, productForm, data: productForm.copyFormControl(baseData) };
  // Ticks only the copy: the product's Salad stays unchosen until the dialog hands its choices
  // over.
  if (ofOption) inputs.data.patchValue({ selected: true });
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();

  const page: HTMLElement = fixture.nativeElement;
  const slide = () => Array.from(page.querySelectorAll<HTMLElement>('.slide')).find(({ inert }) => !inert)!;
  // 700 ms outlast the dialog's waits of 120 ms before it moves the focus and 200 ms before it
  // closes. The final advance by 0 runs what the second drawing left due at once.
  const settle = async (time = 700) => {
    fixture.detectChanges();
    await vi.advanceTimersByTimeAsync(time);
    fixture.detectChanges();
    await vi.advanceTimersByTimeAsync(0);
  };
  const press = async (text: string) => {
    const targets = Array.from(slide().querySelectorAll<HTMLElement>('label, .buttons button'));
    targets.find(({ textContent }) => textContent!.includes(text))!.click();
    await settle();
  };
  const buttons = () =>
    Array.from(slide().querySelectorAll<HTMLButtonElement>('.buttons button:not(:disabled)')).map((button) =>
      button.textContent!.trim(),
    );
  /** What the product would be ordered with. */
  const chosen = (from = sides): string[] =>
    childrenOf(from)
      .filter(({ value }) => value.selected)
      .flatMap((each) => [each.value.name, ...childrenOf(each).flatMap((below) => chosen(below))]);
  return { page, press, buttons, chosen, settle };
}

beforeEach(() => {
  vi.useFakeTimers();
  document.body.replaceChildren();
  dismiss.mockReset().mockResolvedValue(true);
});
afterEach(() => vi.useRealTimers());

it('hands all open levels to the product when the innermost is confirmed', async () => {
  const { press, buttons, chosen } = open();
  expect(buttons()).toEqual([]);
  await press('Salad');
  expect(buttons()).toEqual([]);
  await press('Ranch');
  // Light has no modifiers, so shouldShowButtons is true before anything is chosen here; Add can't
  // be pressed yet because Kind needs a choice.
  expect(buttons()).toEqual(['Back']);
  await press('Light');
  expect([buttons(), chosen()]).toEqual([['Back', 'Add'], []]);
  await press('Add');
  expect(chosen()).toEqual(['Salad', 'Ranch', 'Light']);
  expect(dismiss).toHaveBeenCalledOnce();
});

it('drops the choices of a level on the way back, and all of them when it is closed', async () => {
  const { page, press, buttons, chosen, settle } = open();
  document.body.append(page);
  await press('Salad');
  page.querySelector<HTMLElement>('.c-additional-sides__header__back')!.click();
  await settle();
  expect(document.activeElement!.textContent).toContain('Salad');
  expect(buttons()).toEqual(['Cancel']); // the dressing is missing
  await press('Fries');
  // Side allows one choice, so Fries takes the place of Salad, and no dressing is missing any
  // more.
  expect(buttons()).toEqual(['Cancel', 'Add']);
  await press('Cancel');
  expect(page.querySelector('[role=status]')!.textContent).toBe('Closed Side');
  expect([chosen(), dismiss.mock.calls]).toEqual([[], [[false]]]);
});

it('takes a second side beside one with choices of its own', async () => {
  const { press, buttons, chosen } = open(false, true);
  await press('Fries');
  expect(buttons()).toEqual(['Cancel', 'Add']);
  await press('Add');
  // The order is that of the form, not of the presses.
  expect(chosen()).toEqual(['Salad', 'Ranch', 'Light', 'Fries']);
});

it('takes back what nobody has to choose', async () => {
  const { press, buttons, chosen } = open(false, true);
  await press('Salad');
  // The copy holds no side now, but the product still has Salad and the group needs none, so
  // taking it back can be confirmed.
  expect(buttons()).toEqual(['Cancel', 'Add']);
  await press('Salad');
  await press('Ranch');
  expect(buttons()).toEqual(['Back', 'Add']);
  await press('Add');
  expect(chosen()).toEqual(['Salad']);
});

it('asks for what belongs to an option, and picks the option with it', async () => {
  const { press, buttons, chosen } = open(true);
  expect(buttons()).toEqual(['Cancel']);
  await press('Ranch');
  await press('Light');
  expect([buttons(), chosen()]).toEqual([['Back', 'Continue'], []]);
  await press('Continue');
  expect(chosen()).toEqual(['Salad', 'Ranch', 'Light']);
});
