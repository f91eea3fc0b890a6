import type { OptionGroup } from '../../core/models/menu/option-group';
import type { ProductOption } from '../../core/models/menu/product-option';
import { type OptionControl, childrenOf } from '../../product/form/form-controls';

/** Gives the options of a form the prices that the groups name. The guest's choices stay as they are. */
export function takePrices(form: OptionControl, groups: OptionGroup[]): void {
  const prices = new Map(optionsIn(groups).map(({ id, cost }) => [id, cost]));
  const visit = (control: OptionControl): void => {
    childrenOf(control).forEach(visit);
    const { id } = control.value;
    if (prices.has(id)) control.get('cost')?.setValue(prices.get(id), { emitEvent: false });
  };
  visit(form);
  form.updateValueAndValidity();
}

function optionsIn(groups: OptionGroup[] | null | undefined): ProductOption[] {
  return (groups ?? []).flatMap(({ options }) =>
    (options ?? []).flatMap((option) => [option, ...optionsIn(option.modifiers)]),
  );
}
