/*
 * Walks through the dialog's slides with a small menu: "Side" offers Salad, which has a Dressing
 * with Ranch, and Fries. `open` gives the dialog an original and a copy of that tree, and the
 * tests pick, confirm and dismiss through the dialog's methods. They compare three places, the
 * open level, the dialog's copy and the original, to see how far a choice has travelled. Fake
 * timers stand in for the delays between slides, so `settle` has to follow each move.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormArray, FormControl, FormGroup } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { type OptionControl, childrenOf } from '../form/form-controls';
import { AdditionalSidesModalBase } from './additional-sides-modal-base';
import type { OptionForm } from './option-form';

/**
 * The `#slides` name is what the base class queries for. The first paragraph is slide 0, and each
 * open level adds one after it.
 */
@Component({
  imports: [CarouselComponent],
  template: `
    <app-carousel #slides [options]="slideOpts">
      <p>{{ data.value.description }}</p>
      @for (level of nestedSlides; track level) {
        <p>{{ level.value.name }}</p>
      }
    </app-carousel>
  `,
})
class SidesDialog extends AdditionalSidesModalBase {}

const option = (id: number, name: string, modifiers: FormGroup[] = []): FormGroup =>
  new FormGroup({
    id: new FormControl(id),
    name: new FormControl(name),
    selected: new FormControl(false),
    modifiers: new FormArray(modifiers),
  });
const group = (id: number, description: string, options: FormGroup[]): FormGroup =>
  new FormGroup({
    id: new FormControl(id),
    description: new FormControl(description),
    options: new FormArray(options),
  });
const sides = () =>
  group(1, 'Side', [option(2, 'Salad', [group(3, 'Dressing', [option(4, 'Ranch')])]), option(5, 'Fries')]);

/** A choice is required in "Side". */
const productForm: OptionForm = {
  // Copies by building a fresh tree, finding the control with the same id and writing the values
  // into it. It looks at the group and its direct options only, which covers the controls copied
  // here.
  copyFormControl: (control) => {
    const [whole] = [sides(), ...childrenOf(sides())].filter(({ value }) => value.id === control.value.id);
    whole.patchValue(control.value);
    return whole;
  },
  validateProduct: async () => undefined,
  isRequired: (control) => control.value.id === 1,
  isHidden: () => false,
  hasNestedModifiers: (control) => control.value.modifiers?.length > 0,
  hasNestedCustomErrors: () => false,
  getModifierImage: () => null,
};

/**
 * Has to return a promise, because the dialog chains a `catch` to it.
 */
const dismiss = vi.fn().mockResolvedValue(true);

function open() {
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: ModalController, useValue: { dismiss } }],
  });
  const fixture = TestBed.createComponent(SidesDialog);
  const dialog = fixture.componentInstance;
  const baseData = sides();
  // Assigned before the first change detection, as `ngOnInit` already reads `data` and
  // `productForm`.
  Object.assign(dialog, { baseData, data: productForm.copyFormControl(baseData), productForm });
  fixture.detectChanges();
  // Draws the new slide first, then lets 500 ms pass: enough for opening a level, which waits 500,
  // and for going back, which waits 300. The second round draws the result and runs what that has
  // queued.
  const settle = async () => {
    fixture.detectChanges();
    await vi.advanceTimersByTimeAsync(500);
    fixture.detectChanges();
    await vi.advanceTimersByTimeAsync(0);
  };
  // Takes the first paragraph that is not inert as the slide shown.
  const shown = () =>
    Array.from<HTMLElement>(fixture.nativeElement.querySelectorAll('p')).find((slide) => !slide.inert)?.textContent;
  return { dialog, baseData, settle, shown };
}

const salad = (control: OptionControl) => childrenOf(control)[0];
/**
 * Takes the Salad, not the group: its first child is the Dressing, whose first child is Ranch.
 */
const ranch = (level: OptionControl) => childrenOf(childrenOf(level)[0])[0];

beforeEach(() => {
  vi.useFakeTimers();
  // The mock is shared by the tests, so earlier calls would count in the next one.
  dismiss.mockClear();
});
afterEach(() => vi.useRealTimers());

it('hands the choices up level by level, and to the product only when the first slide is confirmed', async () => {
  const { dialog, baseData, settle, shown } = open();
  expect(dialog.getDisabledState()).toBe(true);
  await dialog.handleNextSlide(salad(dialog.data));
  await settle();
  expect([shown(), dialog.activeIndex]).toEqual(['Salad', 1]);

  // Chosen in the level's copy only. Dismissing the slide drops it, so Ranch is still unselected
  // in the dialog's copy.
  ranch(dialog.nestedSlides[0]).patchValue({ selected: true });
  await dialog.dismissModal(false);
  await settle();
  expect([shown(), ranch(salad(dialog.data)).value.selected]).toEqual(['Side', false]);

  // Dismissing the level left the Salad selected. Picking it in that state would deselect it and
  // open nothing, so it is reset first.
  salad(dialog.data).patchValue({ selected: false });
  await dialog.handleNextSlide(salad(dialog.data));
  await settle();
  ranch(dialog.nestedSlides[0]).patchValue({ selected: true });
  await dialog.submit();
  // Comes before the 300 ms are over, while slide 1 is still shown. It restarts the timer, so the
  // dialog goes back one slide and does not close.
  await dialog.submit(); // a double tap
  await settle();
  expect([shown(), dialog.activeIndex, dialog.nestedSlides]).toEqual(['Side', 0, []]);
  // The confirmed level has reached the dialog's copy, which satisfies the required group, but not
  // the original.
  expect([dialog.getDisabledState(), salad(baseData).value.selected]).toEqual([false, false]);
  expect(dismiss).not.toHaveBeenCalled();

  await dialog.submit();
  expect([salad(baseData).value.selected, ranch(salad(baseData)).value.selected]).toEqual([true, true]);
  expect(dismiss.mock.calls).toEqual([[baseData]]);
});

it('closes a level with its option', async () => {
  const { dialog, baseData, settle, shown } = open();
  await dialog.handleNextSlide(salad(dialog.data));
  await settle();
  // The Salad's level is open as slide 1, and the Salad is selected and not required. This pick
  // therefore deselects it and keeps max(0, 1 - 1) = 0 levels.
  await dialog.handleNextSlide(salad(dialog.data));
  await settle();
  expect([shown(), dialog.nestedSlides, salad(dialog.data).value.selected]).toEqual(['Side', [], false]);
  expect(salad(baseData).value.selected).toBe(false);
});
