import { hasMetadata } from '../../core/models/menu-metadata';
import { type OptionControl, type OptionValue, childrenOf } from '../form/form-controls';

/** What everything chosen below a group or an option adds to the product. */
export function choiceTotals(control: OptionControl): { cost: number; calories: number } {
  const totals = { cost: 0, calories: 0 };
  // A side counts in halves: a whole one has the quantity 2.
  const share = hasMetadata(control.value.metadata, 'sides', 'half-whole') ? 0.5 : 1;
  for (const child of childrenOf(control)) {
    if (!child.get('options')) {
      const { selected, quantity, cost, basecalories } = child.value as OptionValue;
      if (!selected && !quantity) continue;
      totals.cost += (quantity || 1) * (cost ?? 0);
      totals.calories += (quantity || 1) * (basecalories ?? 0) * share;
    }
    const below = choiceTotals(child);
    totals.cost += below.cost;
    totals.calories += below.calories;
  }
  return totals;
}
