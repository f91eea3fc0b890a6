import { onCateringSite } from '../../core/util/addresses/catering-site';

/** The restaurants' staff lets catering guests pay by Apple Pay. */
export function offersApplePay(adminOptions: { name?: string; value?: unknown }[] | null | undefined): boolean {
  return onCateringSite() && !!adminOptions?.some(({ name, value }) => name === 'can_apple_pay' && value === 'true');
}
