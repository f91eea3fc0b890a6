import { hasMetadata } from '../../core/models/menu/menu-metadata';
import { type OptionControl, type OptionValue, childrenOf, groupOf } from './form-controls';
import type { GroupControl } from './form-tree';
import {
  type Choice,
  exceeds,
  holdsOneChoice,
  isChosen,
  isRequired,
  takesQuantities,
  totalQuantity,
} from './group-rules';
import { evenShares, halfShares } from './side-shares';

const NOTHING: Choice = { selected: false, quantity: 0 };

/** Keeps the options of each group to its rules: a change of the guest's is completed, or taken back. */
export class OptionRules {
  /** What was last accepted of each option. */
  private readonly accepted = new WeakMap<OptionControl, Choice>();

  accept(option: OptionControl): void {
    const { selected, quantity } = option.value as OptionValue;
    this.accepted.set(option, { selected, quantity });
  }

  /** Sets what follows from a changed option without telling anyone; false when its choice is the accepted one. */
  settle(option: OptionControl): boolean {
    const before = this.accepted.get(option);
    const now: OptionValue = option.value;
    if (!before || (!!now.selected === !!before.selected && now.quantity === before.quantity)) return false;
    const group = groupOf(option) as GroupControl | null;
    const touched = group && !group.isBeingWritten ? childrenOf(group) : [option];
    if (!group) write(option, completed(now, before));
    else if (!group.isBeingWritten) this.apply(option, touched, before);
    touched.forEach((each) => this.accept(each));
    return true;
  }

  private apply(option: OptionControl, options: OptionControl[], before: Choice): void {
    const rules: OptionValue = option.value;
    const others = options.filter((each) => each !== option);
    const wanted = completed(rules, before);
    const isLast = !wanted.selected && !others.some(({ value }) => isChosen(value));
    if (isLast && isRequired(rules) && !takesQuantities(rules)) return write(option, before);
    write(option, wanted);
    if (wanted.selected && holdsOneChoice(rules)) others.forEach((other) => write(other, NOTHING));
    if (!takesQuantities(rules)) return;
    if (wanted.selected && rules.maxselects > 0 && chosen(options).length > rules.maxselects)
      return write(option, NOTHING);
    this.shareOut(option, options, before);
    if (!this.breaksLimit(option, options, before, rules.quantity)) return;
    for (const each of options) write(each, this.accepted.get(each) ?? NOTHING);
  }

  /** Sides come in a fixed number of portions. */
  private shareOut(option: OptionControl, options: OptionControl[], before: Choice): void {
    const { metadata } = groupOf(option)!.value;
    const { selected, minaggregatequantity, maxaggregatequantity, maxchoicequantity: most }: OptionValue = option.value;
    const isPicked = !!selected !== !!before.selected;
    const sides = chosen(options);
    const portions = maxaggregatequantity || Math.max(minaggregatequantity || 0, sides.length); // without a limit, none is dropped
    if (hasMetadata(metadata, 'sides', 'half-whole') || hasMetadata(metadata, 'distribute', 'auto')) {
      if (!isPicked) return;
      const inTurn = selected ? [...sides.filter((side) => side !== option), option] : sides;
      deal(inTurn, evenShares(sides.length, portions, most));
    } else if (hasMetadata(metadata, 'sides', 'half-side')) {
      const quantities = sides.map(({ value }) => value.quantity);
      deal(sides, halfShares(quantities, portions, sides.indexOf(option), !isPicked));
    }
  }

  /** Only a change towards the limit is taken back: whatever the bag held before, the guest can go the other way. */
  private breaksLimit(option: OptionControl, options: OptionControl[], before: Choice, asked: number): boolean {
    const rules: OptionValue = option.value;
    const values: OptionValue[] = options.map(({ value }) => value);
    if (rules.quantity > before.quantity) {
      const tooMany = values.some(({ quantity }) => exceeds(quantity, rules.maxchoicequantity));
      return tooMany || exceeds(totalQuantity(values), rules.maxaggregatequantity);
    }
    return asked < before.quantity && values.some(({ quantity }) => quantity > 0 && quantity < rules.minchoicequantity);
  }
}

/** What the guest means: a ticked option is the least of it, and one lowered to nothing is no longer chosen. */
function completed(now: OptionValue, before: Choice): Choice {
  const { selected, quantity } = now;
  if (!!selected === !!before.selected) return quantity > 0 ? { selected: selected || true, quantity } : NOTHING;
  const least = (takesQuantities(now) && now.minchoicequantity) || 1;
  return selected ? { selected, quantity: quantity > 0 ? quantity : least } : NOTHING;
}

const chosen = (options: OptionControl[]): OptionControl[] => options.filter(({ value }) => value.selected);

function deal(sides: OptionControl[], shares: number[]): void {
  sides.forEach((side, index) => write(side, { selected: shares[index] > 0, quantity: shares[index] }));
}

/** Leaves a radio button's own word for "chosen" as it is. */
function write(option: OptionControl, { selected, quantity }: Choice): void {
  const now: Choice = option.value;
  if (!!now.selected === !!selected && now.quantity === quantity) return;
  option.patchValue({ selected: selected && now.selected ? now.selected : selected, quantity }, { emitEvent: false });
}
