/*
 * Runs the option cards, the amount stepper and the default options form against real product
 * forms, with the dialog opener mocked. Plain objects for options and groups go through `formOf`,
 * which builds the form with the injected form service, and `show` renders a component on controls
 * taken from that form. The tests then click the page or patch a control, and compare the form's
 * values with what the page shows. Settings, the dialog mock and the browser's history state
 * outlive a single test, so tests that depend on them set them first.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { facadeProviders } from '../../../testing/facade-providers';
import { OptionGroup } from '../../core/models/menu/option-group';
import { Product } from '../../core/models/menu/product';
import { settingsStore } from '../../core/settings/settings-store';
import { DialogOpener } from '../../ui/dialog/dialog-opener';
import { PopoverService } from '../../ui/popover/popover-service';
import { CustomPdpService } from '../form/custom-pdp-service';
import { type OptionControl, childrenOf } from '../form/form-controls';
import type { ProductForm } from '../form/product-form';
import { ProductFormService } from '../form/product-form-service';
import { CustomCheckboxCardNestedComponent } from './custom-checkbox-card-nested-component';
import { CustomCheckboxCardPdpComponent } from './custom-checkbox-card-pdp-component';
import { CustomPdpFormDefaultComponent } from './custom-pdp-form-default-component';

/**
 * Counts on through the whole run and is never reset, so no two options or groups built here share
 * an id.
 */
let lastId = 0;
/**
 * `more` is spread last, so a test can override the defaults, such as a cost of 0.
 */
const option = (name: string, more: object = {}) => ({ id: ++lastId, name, cost: 0, basecalories: 0, ...more });
/**
 * `rule` is least, most, mandatory: `[1, 3, true]` becomes minselects 1, maxselects 3, mandatory
 * true. `meta` is written as a plain object and turned into key and value entries, so `{ layout:
 * 'x' }` becomes `[{ key: 'layout', value: 'x' }]`.
 */
const group = (description: string, rule: [number, number, boolean], options: object[], meta: object = {}) => ({
  ...{ id: ++lastId, description, minselects: rule[0], maxselects: rule[1], mandatory: rule[2], options },
  metadata: Object.entries(meta).map(([key, value]) => ({ key, value })),
});
/**
 * Exactly one amount has to be chosen; only "Extra" adds to the price. A function rather than a
 * constant, so each topping gets objects and ids of its own.
 */
const levels = () => group('Amount', [1, 1, false], [option('Regular'), option('Extra', { cost: 0.5 })]);

/**
 * Shared by all tests and not cleared between them: a test that counts calls has to reset it
 * first.
 */
const openDialog = vi.fn();

beforeEach(() => {
  // The store is a module-level object that a later test switches to false, so the value is put
  // back before each test.
  settingsStore.dynamicCalories = true;
  TestBed.configureTestingModule({
    providers: [
      ...facadeProviders,
      provideTranslateService({ lang: 'en' }),
      { provide: ActivatedRoute, useValue: { queryParams: of({}) } },
      { provide: PopoverService, useValue: {} },
      { provide: ModalController, useValue: { dismiss: vi.fn(async () => true) } },
      { provide: DialogOpener, useValue: { open: openDialog } },
    ],
  });
  // Just the texts that tests compare word for word. For a key that is absent, the translate
  // service gives back the key itself, which the test of an incomplete group relies on when it
  // looks for `choose_at_least`.
  const Labels = {
    Cal: 'Cal',
    delivery_unavailable: 'Unavailable',
    required_modifier: 'Needed',
    Completed: 'Completed',
  };
  TestBed.inject(TranslateService).setTranslation('en', { Common: { Labels } });
});
// One test installs fake timers. Restoring them here also covers the case where that test fails
// halfway, since the tests that wait on a real `setTimeout` would otherwise hang.
afterEach(() => vi.useRealTimers());

/**
 * The form service comes from the injector, so this can only be called once `beforeEach` has
 * configured the test module.
 */
function formOf(...groups: object[]): ProductForm {
  const modifiers = groups.map((each) => new OptionGroup(each));
  return TestBed.inject(ProductFormService).productForm(new Product({ id: 1, name: 'Burger' }), modifiers, true);
}
const groupsOf = (form: ProductForm) => childrenOf(form.productFormGroup);

/**
 * The inputs are set before the first change detection, so `ngOnInit` already finds them. Going
 * through `setInput` also marks the component for checking, which assigning to the instance would
 * not do.
 */
function show<T>(component: new (...args: any[]) => T, inputs: object) {
  const fixture = TestBed.createComponent(component);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  const page: HTMLElement = fixture.nativeElement;
  return { card: fixture.componentInstance, fixture, page };
}

describe('the card of an option', () => {
  // The columns after the name are the group's rule, whether the option starts out ticked, whether
  // it is ticked after one click, and whether that click asks for the choices below.
  it.each<[string, [number, number, boolean], boolean, boolean, boolean]>([
    ['an unticked check box opens what is below', [0, 0, false], false, false, true],
    ['a ticked one is unticked', [0, 0, false], true, false, false],
    ['a radio button opens it also when ticked', [0, 1, true], true, true, true],
  ])('%s', async (_, rule, before, after, opened) => {
    const [side] = groupsOf(formOf(group('Side', rule, [option('Salad', { isdefault: before }), option('Fries')])));
    const [control] = childrenOf(side);
    const { card, page } = show(CustomCheckboxCardPdpComponent, { control, enableModalClick: true });
    const openModal = vi.spyOn(card.openModal, 'emit');
    const input = page.querySelector('input')!;
    input.click();
    // Waits for a timer turn, so that work the click has put off is done before the result is
    // read.
    await new Promise((done) => setTimeout(done));
    // The form's value and the browser's own tick are compared separately, because a click flips
    // the tick in the browser even if the form refuses the change.
    expect([!!control.value.selected, input.checked, openModal.mock.calls.length > 0]).toEqual([after, after, opened]);
  });

  // "Brioche" is the only bun chosen and the group needs at least one, so the click that would
  // untick it must leave both the form and the check box as they were.
  it('shows the choice that the rules of the product leave', () => {
    const form = formOf(group('Bun', [1, 3, true], [option('Brioche', { isdefault: true })]));
    const [control] = childrenOf(groupsOf(form)[0]);
    const input = show(CustomCheckboxCardPdpComponent, { control, layout: 'imageLayout' }).page.querySelector('input')!;
    input.click();
    expect([control.value.selected, input.checked]).toEqual([true, true]);
  });

  // A click on a label makes the browser send a second click to the input it belongs to. Without
  // care the option would be reported twice, or a click would bubble up to the host element, hence
  // the expected counts of 1 and 0.
  it('keeps clicks on a radio row of a dialog from the host, and picks the option once', () => {
    const [side] = groupsOf(formOf(group('Side', [0, 1, true], [option('Salad'), option('Fries')])));
    const [control] = childrenOf(side);
    const { card, page } = show(CustomCheckboxCardPdpComponent, { control, layout: 'modalImageLayout' });
    const [selected, hostClick] = [vi.spyOn(card.selected, 'emit'), vi.fn()];
    page.addEventListener('click', hostClick);
    page.querySelector('label')!.click();
    expect([control.value.selected, selected.mock.calls.length, hostClick.mock.calls.length]).toEqual([true, 1, 0]);
  });

  it.each([
    [{ cals: '250 Cal', cost: '$1.50' }, '250 Cal |  + $1.50'],
    [{ cost: '$1.50' }, '$1.50'],
    [{ cals: '250 Cal', disabled: true }, 'Unavailable'],
  ])('describes %o', (inputs, text) => {
    expect(show(CustomCheckboxCardPdpComponent, inputs).card.getSublabel()).toBe(text);
  });

  // Two of at most two sides are chosen, so the form itself disables the third. The card is also
  // told that it is disabled, yet has to show the calories: "Unavailable" is not for a group that
  // is merely full.
  it('is not called unavailable where the group holds all it may', () => {
    const chosen = { isdefault: true };
    const form = formOf(
      group('Sides', [0, 2, false], [option('Fries', chosen), option('Rings', chosen), option('Salad')]),
    );
    const inputs = { control: childrenOf(groupsOf(form)[0])[2], cals: '120 Cal', disabled: true };
    expect(inputs.control.value.disabled).toBe(true);
    expect(show(CustomCheckboxCardPdpComponent, inputs).card.getSublabel()).toBe('120 Cal');
  });
});

describe('the stepper', () => {
  // Renders a topping with two amounts below it. `isdefault` and `cost` belong to the topping, not
  // to its amounts.
  const stepper = (inputs: object, isdefault = false, cost = 0) => {
    const topping = option('Pickles', { isdefault, cost, modifiers: [levels()] });
    const form = formOf(group('Toppings', [0, 0, false], [topping]));
    const [control] = childrenOf(groupsOf(form)[0]);
    const { card, page, fixture } = show(CustomCheckboxCardNestedComponent, { control, label: 'Pickles', ...inputs });
    // Relies on the order in the page: the first button takes away, the second adds.
    const [minus, plus] = Array.from(page.querySelectorAll('button'));
    // Clicks, lets pending promise callbacks run, redraws, and returns what the status region now
    // tells a screen reader.
    const press = async (button: HTMLButtonElement) => {
      button.click();
      await Promise.resolve();
      fixture.detectChanges();
      return page.querySelector('[role=status]')!.textContent;
    };
    // An amount counts only if it is selected and its quantity isn't zero.
    const chosen = () => childrenOf(childrenOf(control)[0]).filter(({ value }) => value.selected && value.quantity);
    return {
      ...{ card, control, minus, plus, press },
      // Functions, so that each call reads the form as it is at that moment.
      names: () => chosen().map(({ value }) => value.name),
      redraw: () => fixture.detectChanges(),
    };
  };

  // The path is None, Regular, Extra, Regular, None. Leaving "None" selects the topping along with
  // its first amount, and returning to it unselects the topping. At either end the button that
  // leads no further carries `aria-disabled`.
  it('steps from "None" to the last amount and back, one amount at a time', async () => {
    const { card, control, minus, plus, press, names } = stepper({ insertRemoveOption: true });
    expect([card.getSelectedLabel(), minus.hasAttribute('aria-disabled')]).toEqual(['None', true]);
    await press(plus);
    expect([control.value.selected, names()]).toEqual([true, ['Regular']]);
    expect(await press(plus)).toBe("Increased Pickles. Right now it's Extra. Cost $0.50.");
    expect([names(), plus.hasAttribute('aria-disabled')]).toEqual([['Extra'], true]);
    await press(minus);
    expect(names()).toEqual(['Regular']);
    expect(await press(minus)).toBe("Decreased Pickles. Right now it's None.");
    expect(control.value.selected).toBe(false);
  });

  it('reads "None" for what the product does not come with, and takes that off again', async () => {
    const { card, control, minus, plus, press } = stepper({});
    expect(card.getSelectedLabel()).toBe('None');
    await press(plus);
    expect([card.getSelectedLabel(), control.value.selected]).toEqual(['Regular', true]);
    await press(minus);
    expect([card.getSelectedLabel(), control.value.selected]).toEqual(['None', false]);
  });

  // The topping costs 1 and its amounts 0 and 0.5, so Regular reads $1.00 and Extra $1.50. Back at
  // "None" the message names no price.
  it("names the topping's own price with that of its amount, while it is on the product", async () => {
    const { card, control, minus, plus, press } = stepper({}, false, 1);
    // Set on the instance after rendering, because the price is worked out from a control that
    // exists only once `stepper` has built the form.
    card.cost = TestBed.inject(CustomPdpService).nestedPriceInfo(control);
    expect(card.getSelectedCost()).toBe('$1.00');
    expect(await press(plus)).toBe("Increased Pickles. Right now it's Regular. Cost $1.00.");
    expect(await press(plus)).toBe("Increased Pickles. Right now it's Extra. Cost $1.50.");
    await press(minus);
    expect(await press(minus)).toBe("Decreased Pickles. Right now it's None.");
  });

  it('starts at the amount that is chosen, not at the usual one', () => {
    const amount = group('Amount', [1, 1, false], [option('Regular', { isdefault: true }), option('Extra')]);
    const form = formOf(
      group('Toppings', [0, 0, false], [option('Pickles', { isdefault: true, modifiers: [amount] })]),
    );
    const [control] = childrenOf(groupsOf(form)[0]);
    // "Regular" is the default, but "Extra" is picked before the card is created, so the card has
    // to read its starting amount from the form.
    childrenOf(childrenOf(control)[0])[1].patchValue({ selected: true });
    expect(show(CustomCheckboxCardNestedComponent, { control }).card.getSelectedLabel()).toBe('Extra');
  });

  // The first change from outside moves the card to "Extra". After the guest's own step down to
  // "Regular", the same change reaches the form, where "Regular" is no longer selected, but the
  // card keeps the guest's amount.
  it('follows a meal that takes over the choices of a single dish, until the guest steps in', async () => {
    // Has to come before the card is created, so that timers it starts are the fake ones that the
    // test advances.
    vi.useFakeTimers();
    history.replaceState({ fromSinglePDP: 8 }, '');
    const { card, control, minus, press, redraw } = stepper({}, true);
    const [regular, extra] = childrenOf(childrenOf(control)[0]);
    extra.patchValue({ selected: true });
    await vi.advanceTimersByTimeAsync(100);
    expect(card.getSelectedLabel()).toBe('Extra');
    redraw();
    await press(minus);
    extra.patchValue({ selected: true });
    await vi.advanceTimersByTimeAsync(100);
    expect([card.getSelectedLabel(), regular.value.selected]).toEqual(['Regular', false]);
    // The history state belongs to the page and not to the test module, so it is cleared by hand
    // to keep it from later tests.
    history.replaceState(null, '');
  });
});

describe('the form', () => {
  const sides = (meta: object = {}) =>
    group('Side', [1, 1, true], [option('Fries', { cost: 1.5, basecalories: 300 }), option('Salad')], meta);
  const open = (...groups: object[]) => {
    const productForm = formOf(...groups);
    return { ...show(CustomPdpFormDefaultComponent, { productForm }), groups: groupsOf(productForm) };
  };
  // Ticks the first option below the parent, which is "Fries" for `sides`.
  const choose = (parent: OptionControl) => childrenOf(parent)[0].patchValue({ selected: true });

  it('marks a missing choice once the guest tries to add the product, and shows no hidden group', () => {
    const { fixture, page, groups } = open(
      sides(),
      group('Kitchen', [0, 1, true], [option('Grill')], { display: 'hidden' }),
    );
    // Looks the element up again on each call, so the classes are those of the latest drawing.
    const status = () => page.querySelector('[id^=pdp-mod-status-]')!.classList;
    expect([status().contains('required_default'), page.textContent!.includes('Kitchen')]).toEqual([true, false]);
    fixture.componentRef.setInput('requiredWarning', true);
    fixture.detectChanges();
    const error = page.querySelector('[id^=pdp-mod-req-err-desc-]')!;
    expect([status().contains('required'), error.textContent]).toEqual([true, 'Needed']);
    // The list points to the error by its id, so that assistive technology reads the message
    // together with the choices.
    expect(page.querySelector('ul')!.getAttribute('aria-describedby')).toBe(error.id);
    choose(groups[0]);
    fixture.detectChanges();
    expect([status().contains('selected'), page.querySelector('[role=alert]')]).toEqual([true, null]);
  });

  // Two chosen dishes both ask for a bun, so each heading carries the dish's name to tell them
  // apart. With one dish chosen, or none, a single plain "Bun" remains.
  it('asks the same of each dish that is chosen in one group', () => {
    const dish = (name: string, isdefault: boolean) =>
      option(name, { isdefault, modifiers: [group('Bun', [1, 1, true], [option('Brioche'), option('Wheat')])] });
    const headings = (...chosen: boolean[]) => {
      const dishes = chosen.map((isChosen, place) => dish(`Burger ${place + 1}`, isChosen));
      const { page } = open(group('Your Burgers', [2, 2, true], dishes, { layout: 'internal-child-nest' }));
      return Array.from(page.querySelectorAll('h2'), ({ textContent }) => textContent);
    };
    expect(headings(true, true)).toEqual(['Burger 1: Bun', 'Burger 2: Bun']);
    expect([headings(true, false), headings(false, false)]).toEqual([['Bun'], ['Bun']]);
  });

  // With only "Salad" chosen, unticking it would fall below the least of 1, so it stays and the
  // click opens its dressings. Once "Fries" is chosen too, unticking leaves one side, which is
  // allowed, and the dialog count stays at 1.
  it('opens the choices below the only side, which has to stay, and unticks one of two', () => {
    const salad = option('Salad', { isdefault: true, modifiers: [group('Dressing', [1, 1, true], [option('Ranch')])] });
    const { page, groups } = open(group('Sides', [1, 2, true], [salad, option('Fries')]));
    openDialog.mockReset().mockResolvedValue({});
    const input = page.querySelector('input')!;
    input.click();
    expect([groups[0].value.options[0].selected, openDialog.mock.calls.length]).toEqual([true, 1]);
    childrenOf(groups[0])[1].patchValue({ selected: true });
    input.click();
    expect([groups[0].value.options[0].selected, openDialog.mock.calls.length]).toEqual([false, 1]);
  });

  // One of the two required mix-ins is chosen: the group isn't empty, but it isn't complete
  // either.
  it('calls a group completed only when its rules hold, and says what it lacks', () => {
    const { fixture, page, groups } = open(group('Mix-Ins', [2, 2, true], [option('Nuts'), option('Fudge')]));
    choose(groups[0]);
    fixture.componentRef.setInput('requiredWarning', true);
    fixture.detectChanges();
    expect(page.querySelector('.selected[id^=pdp-mod-status-]')).toBeNull();
    expect(page.querySelector('[role=alert]')!.textContent).toContain('choose_at_least');
  });

  // A side that counts in halves shows half the calories, 300 / 2 = 150, but its full price. With
  // dynamic calories off, only the price is left.
  it.each([
    ['both', {}, true, '300 Cal | +$1.50'],
    ['half of a side that counts in halves', { sides: 'half-whole' }, true, '150 Cal | +$1.50'],
    ['the price alone', {}, false, '+$1.50'],
  ])('sums up what is chosen below a group: %s', (_, meta, dynamicCalories, summary) => {
    settingsStore.dynamicCalories = dynamicCalories;
    const { card, groups } = open(sides(meta));
    card.updateFormGroupCostAndCalories(groups[0]);
    // Nothing is chosen yet, so the summary is an empty string. The test asks for the sum again
    // after choosing.
    expect(groups[0].value.costAndCalories).toBe('');
    choose(groups[0]);
    card.updateFormGroupCostAndCalories(groups[0]);
    expect(groups[0].value.costAndCalories).toBe(summary);
  });

  it('tells what was chosen in the dialog, and can open it again after a failure', async () => {
    const { card, groups, page } = open(sides({ layout: 'render-children-modal' }));
    // Fails the first opening only. The second must still go through, so a failed attempt may not
    // leave the form believing that a dialog is open.
    openDialog.mockRejectedValueOnce(new Error('no memory'));
    await expect(card.openAdditionalSides(groups[0])).rejects.toThrow('no memory');
    // Plays the guest's part: ticks "Fries" while the dialog is open, then closes it with the
    // group as its result.
    openDialog.mockImplementation(async () => {
      choose(groups[0]);
      return { data: groups[0] };
    });
    await card.openAdditionalSides(groups[0]);
    // The announcement may come after `openAdditionalSides` has resolved, so the check is repeated
    // until it holds.
    await vi.waitFor(() =>
      expect(card.pdpFormAnnouncement).toBe('Side saved. Fries, 300 calories, $1.50. Selected as your side.'),
    );
    // Looks at the last call only, since the mock still holds the failed one and may hold those of
    // earlier tests.
    expect(openDialog.mock.lastCall![0]).toMatchObject({
      id: 'additionalSides',
      htmlAttributes: { 'aria-label': 'Side' },
    });
    expect(page.querySelector('h2')!.textContent).toContain('Side');
  });
});
