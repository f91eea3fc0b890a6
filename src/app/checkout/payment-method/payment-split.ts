import type { Basket } from '../../core/models/basket';
import type { PaymentContainer } from '../../core/models/payment-container';
import { toUSD } from '../../core/util/numbers';
import type { PaymentMethodBase } from './payment-method-base';

// How the payments of one order share its total and its tip. Gift cards come first, the smallest balance before the others.

/** The chosen gift cards whose balance is known, by balance ascending. */
export function chosenGiftCards(records: PaymentContainer[]): PaymentContainer[] {
  return records
    .filter(({ instance }) => instance?.isGiftCard() && instance.isSelected && instance.getGiftCardData())
    .sort((one, other) => balanceOf(one) - balanceOf(other));
}

export function totalBalance(records: PaymentContainer[]): number {
  return toUSD(records.reduce((sum, record) => sum + balanceOf(record), 0));
}

function balanceOf(record: PaymentContainer): number {
  return record.instance?.getGiftCardData()?.balance ?? 0;
}

/** Writes the shares into the forms. True when the gift cards pay for everything; the other payments are then switched off. */
export function sharePayments(records: PaymentContainer[], basket: Basket | null): boolean {
  if (!basket || !records.length) return false;
  const methods = records.map(({ instance }) => instance as PaymentMethodBase).filter(Boolean);
  const total = basket.total ?? 0;
  const tip = basket.tip ?? 0;
  for (const method of methods) if (method.isPayInStore()) method.setAmount(total);

  const cards = chosenGiftCards(records);
  const chosen = cards.map(({ instance }) => instance);
  const covered = totalBalance(cards) >= total;
  for (const method of methods) {
    if (!covered) method.enable();
    else if (!chosen.includes(method) && !method.isPayInStore()) {
      method.deselect();
      method.disable();
    }
  }

  let paid = 0;
  let tipped = 0;
  for (const card of cards) {
    const amount = Math.min(balanceOf(card), toUSD(total - paid));
    const tipPortion = Math.min(balanceOf(card), toUSD(tip - tipped));
    card.instance.setAmount(amount);
    card.instance.setTip(tipPortion);
    paid = toUSD(paid + amount);
    tipped = toUSD(tipped + tipPortion);
  }
  const rest =
    methods.find((method) => method.isCreditCard() && method.isSelected) ??
    methods.find((method) => method.isPayInStore() && method.isSelected);
  rest?.setAmount(toUSD(total - paid));
  rest?.setTip(toUSD(tip - tipped));
  for (const method of methods) if (method.isPrepaid() && method.isSelected) method.setAmount(total);
  return covered;
}

/** Which of the other payments give way to the one that the guest has just chosen. */
export function replacedBy(
  method: PaymentMethodBase,
  records: PaymentContainer[],
  total: number,
  splitsPayments: boolean,
): PaymentMethodBase[] {
  const others = records
    .map(({ instance }) => instance as PaymentMethodBase)
    .filter((other) => other && other !== method);
  if (!splitsPayments || method.isPayInStore() || method.isPrepaid()) return others;
  const cards = chosenGiftCards(records);
  const covered = totalBalance(cards) >= total;
  if (method.isCreditCard()) return others.filter((other) => covered || !other.isGiftCard());
  if (!method.isGiftCard()) return [];
  return others.filter(
    (other) => other.isPayInStore() || (covered && !cards.some(({ instance }) => instance === other)),
  );
}
