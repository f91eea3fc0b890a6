import type { Basket } from '../../core/models/basket/basket';
import type { CustomFieldValue } from '../../core/models/basket/custom-field-value';

/** What the store asks about the guest's car. */
export function carQuestions(basket: Basket | null | undefined): CustomFieldValue[] {
  return basket?.customfields?.filter(({ scope }) => scope === 'curbsidepickupordersonly') ?? [];
}
