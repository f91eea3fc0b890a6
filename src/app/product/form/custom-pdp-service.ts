import { Injectable, inject } from '@angular/core';
import { StoreCurrencyService } from '../../core/services/store-currency-service';
import { hasMetadata } from '../../core/models/menu/menu-metadata';
import { type GroupValue, type OptionControl, type OptionValue, childrenOf, groupOf } from './form-controls';

/** The short texts of option cards, which the views offer as their own, and which groups open below another. */
@Injectable({ providedIn: 'root' })
export class CustomPdpService {
  private readonly storeCurrencyService = inject(StoreCurrencyService);

  /** Such as "+$1.50, adds 200 cal." */
  readonly basicCalorieAndPriceInfo = (option: OptionControl): string => {
    const calories: number = option.value.basecalories ?? 0;
    const price = this.basicPriceInfo(option);
    const texts = [price && `+${price}`];
    if (calories) texts.push(`${calories > 0 ? 'adds' : 'removes'} ${Math.abs(calories)} cal.`);
    return texts.filter(Boolean).join(', ');
  };

  readonly basicPriceInfo = (option: OptionControl): string => {
    const { cost } = option.value;
    return cost > 0 ? `${this.storeCurrencyService.currencyPrefix}${Number(cost).toFixed(2)}` : '';
  };

  /** The price of the option with the first choice below it. */
  readonly nestedPriceInfo = (option: OptionControl): string => {
    const { cost, modifiers } = option.value as OptionValue;
    const first = modifiers?.[0]?.options?.[0]?.cost;
    if (typeof first !== 'number') return '';
    return `${this.storeCurrencyService.currencyPrefix}${(first + (cost ?? 0)).toFixed(2)}`;
  };

  readonly basicCalorieInfo = (option: OptionControl): string => {
    const { basecalories } = option.value;
    return basecalories ? `${basecalories} Cal` : '';
  };

  /** The calories of what is chosen below the option, or would be chosen first. */
  readonly nestedCalorieInfo = (option: OptionControl): string => {
    const groups: GroupValue[] | undefined = option.value.modifiers;
    if (!groups) return this.basicCalorieInfo(option);
    const options = groups[0]?.options ?? [];
    const calories = (options.find(({ selected }) => selected) ?? options[0])?.basecalories ?? 0;
    return calories > 0 ? `${calories} Cal` : '';
  };

  /** The groups to show below a group: those of its chosen options or, while none is chosen, of all, each name once. */
  findChildGroupings(group: OptionControl, selectedOnly = false): OptionControl[] {
    const options = childrenOf(group);
    const chosen = options.filter(({ value }) => value.selected);
    const found: OptionControl[] = [];
    for (const child of (selectedOnly || chosen.length ? chosen : options).flatMap(childrenOf)) {
      const { description, metadata } = child.value as GroupValue;
      const known = !chosen.length && found.some(({ value }) => value.description === description);
      if (!known && !hasMetadata(metadata, 'layout', 'render-option-as-child')) found.push(child);
    }
    return found;
  }

  /** Names the dish, too, where another one of the same group asks the same. */
  readonly titleOf = (group: OptionControl): string | undefined => {
    const { description } = group.value as GroupValue;
    const dish = groupOf(group); // one level up is an option
    const dishes = dish && groupOf(dish) ? childrenOf(groupOf(dish)!).filter(({ value }) => value.selected) : [];
    const alike = dishes.flatMap(childrenOf).filter(({ value }) => value.description === description);
    return alike.length > 1 ? `${dish!.value.name}: ${description}` : description;
  };

  /** The position of the first chosen option that has choices of its own, else -1. */
  modifierSelectedOptionIndex(group: OptionControl): number {
    const options: OptionValue[] = group.value.options ?? [];
    return options.findIndex(({ selected, modifiers }) => selected && !!modifiers?.at(-1)?.options?.length);
  }

  firstSideNotSelected(group: OptionControl): boolean {
    return !!group.value.options?.length && this.modifierSelectedOptionIndex(group) === -1;
  }
}
