import { hasMetadata } from '../../core/models/menu/menu-metadata';
import type { GroupValue, OptionValue } from '../../product/form/form-controls';

/** What the guest has chosen, in one line: "Brioche Bun, Tomato Extra (+$0.50), Bacon (+$1.50)". */
export function printedSummary(groups: GroupValue[], currencyPrefix: string): string {
  return visible(groups)
    .flatMap((group) => group.options.filter(({ selected }) => selected))
    .map((option) => optionLabel(option, currencyPrefix))
    .join(', ');
}

export function modifiersWithSubtext(groups: GroupValue[]): boolean {
  return visible(groups).some(({ subText }) => subText?.length);
}

function optionLabel({ name, cost, quantity, modifiers }: OptionValue, prefix: string): string {
  const price = cost ? `(${cost > 0 ? '+' : '-'}${prefix}${Math.abs(cost).toFixed(2)})` : '';
  const count = quantity > 1 ? `(${quantity})` : '';
  return [name, price, count, printedSummary(modifiers ?? [], prefix)].filter(Boolean).join(' ');
}

/** Hidden groups are notes for the kitchen, and upcharges that their option already shows. */
function visible(groups: GroupValue[]): GroupValue[] {
  return groups.filter(
    ({ metadata, description }) =>
      !hasMetadata(metadata, 'display', 'hidden') && !description?.toLowerCase().includes('hidden'),
  );
}
