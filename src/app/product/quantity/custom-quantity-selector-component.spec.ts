/*
 * Presses the selector's two buttons and checks what it reports to its host. `open` renders the
 * component from a set of inputs and records the emitted values. The table covers a selector that
 * holds the number itself, at its bounds; the last test binds it to a form control and also reads
 * the announcement and the number shown.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { CustomQuantitySelectorComponent } from './custom-quantity-selector-component';

beforeEach(() => TestBed.configureTestingModule({ providers: [provideTranslateService()] }));

function open(inputs: Record<string, unknown>) {
  const fixture = TestBed.createComponent(CustomQuantitySelectorComponent);
  const reported: number[] = [];
  fixture.componentInstance.valueChanged.subscribe(({ value }) => reported.push(value));
  // The inputs are in place before the first change detection, because `ngOnInit` subscribes to
  // `control` there and only once.
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  const [minus, plus] = fixture.nativeElement.querySelectorAll('button') as HTMLButtonElement[];
  const press = (button: HTMLButtonElement) => {
    button.click();
    fixture.detectChanges();
  };
  const text = (selector: string) => fixture.nativeElement.querySelector(selector).textContent;
  return { minus, plus, press, reported, text };
}

// An empty list means that the press was swallowed. In the first row the value goes from 1 to 0
// and 0 is emitted; in the last, a `max` of 100 is cut to 99, so 99 is already the limit.
it.each([
  ['a step below the minimum asks to remove the line', {}, 'minus', [0]],
  ['which not every host allows', { delete: false }, 'minus', []],
  ['nor do utensils', { isUtensilSelector: true }, 'minus', []],
  ['nothing goes above the maximum', { value: 3, max: 3 }, 'plus', []],
  ['which is 99 at the most', { value: 99, max: 100 }, 'plus', []],
] as const)('%s', (_, inputs, button, expected) => {
  const selector = open(inputs);
  selector.press(selector[button]);
  expect(selector.reported).toEqual(expected);
});

it("steps a form control's quantity within its bounds, and says so", () => {
  const choice = { quantity: 2, selected: true, name: 'Fries', minchoicequantity: 1, maxchoicequantity: 3 };
  const control = new FormGroup(
    Object.fromEntries(Object.entries(choice).map(([key, value]) => [key, new FormControl(value)])),
  );
  const selector = open({ control, value: 2 });
  selector.press(selector.plus);
  expect(control.value).toMatchObject({ quantity: 3, selected: true });
  expect(selector.reported).toEqual([3]);
  expect(selector.text('[role=status]')).toBe("Increased quantity for Fries. Right now it's 3.");
  expect(selector.text('.number')).toBe('3');
  // At 3 of 3 the button is marked but not disabled, so it keeps the focus.
  expect(selector.plus.hasAttribute('aria-disabled')).toBe(true);
});
