import { ActiveOrder } from './active-order';

/** The followed orders by id, the earliest first, from the text that the state keeps of them. */
export function readActiveOrders(text: string | null | undefined): Map<string, ActiveOrder> {
  try {
    const records: Record<string, object> = JSON.parse(text || '{}');
    return new Map(Object.entries(records).map(([id, record]) => [id, new ActiveOrder(record)]));
  } catch {
    return new Map(); // damaged in the browser's storage: the orders themselves are safe in the guest's history
  }
}
