import type { Basket } from '../../core/models/basket/basket';
import type { Order } from '../../core/models/orders/order';
import { STATUS_CANCELED, STATUS_READY } from '../../core/models/orders/order-status';
import { clockOffset } from '../../core/models/stores/store-clock';
import { OffsetDate } from '../../core/util/time/offset-date';
import { isReadySoon, readyTimeLabel } from '../../core/util/time/ready-times';
import { MINUTE, MODE_DINE_IN, type OrderStage, isUnknown } from './order-stages';

/** What a screen reader says once the order is there. */
export function announcement(order: Order): string {
  if (isUnknown(order.status)) return plainStatus(order);
  const number = order.oloid?.trim() ? order.oloid : order.id;
  const isLater = order.inLaterMode() || order.isScheduledOrder();
  const timing = order.inASAPMode() ? 'as soon as possible' : isLater ? 'scheduled for later' : 'timing confirmed';
  const ready = OffsetDate.from(order.readytime, clockOffset(order.restaurant));
  const readyPart = ready?.isValid() ? ` Ready at ${ready.format('h:mm A')}.` : '';
  return `Your order ${number ? `${number} ` : ''}is confirmed. ${order.deliverymode} order, ${timing}.${readyPart}`;
}

const plainStatus = ({ status }: Order) => `Order Status: ${status}`;

/** What became of an order that is over. */
export function outcome(order: Order): string | null {
  if (order.status === STATUS_CANCELED) return 'Canceled';
  if (order.status !== STATUS_READY) return null;
  return order.isDelivery() ? 'Delivered' : 'Picked Up';
}

/** The minutes count from the order on: for so long they are close enough. */
const JUST_PLACED = 5 * MINUTE;

/**
 * How long an ASAP order takes, as a range around the kitchen's estimate; or its time, when it was placed a while ago or the
 * store closes before.
 */
export function leadTime(order: Order, basket: Basket | null, now: number): string {
  const word = order.isDelivery() ? 'Arriving' : 'Ready';
  const placed = OffsetDate.from(order.timeplaced, clockOffset(order.restaurant));
  if (placed?.isSameOrBefore(now - JUST_PLACED) || !isReadySoon(order)) {
    const time = shortReadyTime(readyTimeLabel(order, true)[1]);
    return time && `${word} ${time}`;
  }
  const minutes = basket?.leadtimeestimateminutes || minutesToReady(order);
  if (!minutes) return '';
  const [from, to] = [Math.abs(minutes - 2), Math.abs(minutes + 3)];
  return `${word} in ${from}-${to} Min`;
}

function minutesToReady({ timeplaced, readytime, restaurant }: Order): number {
  const [placed, ready] = [timeplaced, readytime].map((time) => OffsetDate.from(time, clockOffset(restaurant)));
  return Math.trunc((Number(ready ?? NaN) - Number(placed ?? NaN)) / MINUTE) || 0;
}

const TIME_OF_DAY = /^(?:[1-9]|1[0-2]):[0-5]\d[AP]M$/;
const DATE = /, (\w{3})\w* ([1-9]|[12]\d|3[01])$/;

/** "Saturday, March 5 at 5:30PM" as "Mar 5 at 5:30pm"; a text of another form stays as it is. */
export function shortReadyTime(text: string): string {
  const [day, time, ...rest] = text.split(' at ');
  if (rest.length || !TIME_OF_DAY.test(time)) return text;
  const name = /today$/i.test(day) ? 'Today' : /tomorrow$/i.test(day) ? 'Tomorrow' : shortDate(day);
  return name ? `${name} at ${time.toLowerCase()}` : text;
}

function shortDate(day: string): string | null {
  const [, month, date] = DATE.exec(day) ?? [];
  return month ? `${month} ${date}` : null;
}

/** Every second part is a name such as "Carry-Out", which must stay on one line. */
export function atHyphenatedNames(text: string): string[] {
  return text.split(/(\S+-\S+)/);
}

/** What the heading has to know of the order, the guest and the screen. */
export interface HeadingFacts {
  order: Order;
  /** "Carry-Out", "Delivery" and the like. */
  handoff: string | null;
  stage: OrderStage | null;
  isArchived: boolean;
  isCatering: boolean;
  isMobileScreen: boolean;
  isSignedIn: boolean;
}

/** One sentence, by the key of its text or in the lines that a narrow screen gives it. */
export interface Heading {
  key?: string;
  text?: string;
  lines?: string[];
  handoff?: string | null;
  end?: string;
  /** The guest may choose another way of getting the order. */
  canChange?: boolean;
}

export function heading(facts: HeadingFacts): Heading | null {
  const { order, handoff, stage, isMobileScreen, isSignedIn } = facts;
  const byKey = (name: string) => ({ key: `Order.header_message.${name}` });
  const mayChange = isSignedIn && !!order.iseditable;
  if (order.status === STATUS_CANCELED) return byKey('canceled');
  if (isUnknown(order.status)) return { text: plainStatus(order) };
  if (facts.isArchived) return byKey('archived');
  if (facts.isCatering) return byKey('catering');
  if (order.deliverymode === MODE_DINE_IN) {
    if (stage !== 'received') return stage && byKey(`dinein_${stage}`);
    if (!order.id) return byKey('dinein_without_number'); // nothing here can tell the kitchen that the guest is there
    if (!isMobileScreen) return byKey('dinein_received_desktop');
    const lines = ["We'll start your"];
    return { lines, handoff: 'Dine-In', end: ' order when you\u00a0arrive.', canChange: mayChange };
  }
  const lines = ["You're all set", 'for your'];
  if (order.isPickup()) {
    const canChange = mayChange && order.inLaterMode();
    if (isMobileScreen) return { lines, handoff: 'Carry-Out', end: ' order.', canChange };
    return byKey(
      isSignedIn && order.inASAPMode() && isReadySoon(order) ? 'carryout_desktop_auth_asap' : 'carryout_desktop',
    );
  }
  if (isMobileScreen) return { lines, handoff, end: ' order.' };
  return { text: ["You're all set for your", handoff, 'order.'].filter(Boolean).join(' ') };
}
