/*
 * Checks the texts and the progress of an order against fixed moments on one day. The cases build
 * their orders with `orderOf` and pass the current time in through `at`, so the countdowns do not
 * hang on the real clock. Most of them are tables in which a row changes only what matters to it.
 */
import { Basket } from '../../core/models/basket/basket';
import { Order } from '../../core/models/orders/order';
import { Restaurant } from '../../core/models/stores/restaurant';
import { type OrderNews, orderProgress } from './order-stages';
import { type HeadingFacts, announcement, heading, leadTime, shortReadyTime } from './order-words';

/**
 * The offset has to agree with the -05:00 in `at`; otherwise the order's times and "now" would
 * drift apart by hours.
 */
const restaurant = new Restaurant({ id: 1, utcoffset: -5 });
/**
 * Later spreads win, so `changes` can replace any default. Unchanged, it is an ASAP pickup in
 * preparation, placed at 12:50 and due at 13:02.
 */
const orderOf = (changes: object) =>
  new Order({
    ...{ id: 'guid', oloid: '123', deliverymode: 'pickup', timemode: 'asap', status: 'In Progress', restaurant },
    ...{ timeplaced: '20250304 12:50', readytime: '20250304 13:02' },
    ...changes,
  });
const at = (time: string) => Date.parse(`2025-03-04T${time}:00-05:00`);

// Only a time without a leading zero is recognised, so "05:30PM" comes back untouched, as does a
// text without " at ".
it.each([
  ['Today at 5:30PM', 'Today at 5:30pm'],
  ['tomorrow at 11:05AM', 'Tomorrow at 11:05am'],
  ['Saturday, March 5 at 5:30PM', 'Mar 5 at 5:30pm'],
  ['Today at 05:30PM', 'Today at 05:30PM'],
  ['soon', 'soon'],
  ['', ''],
])('shortens the ready time %s', (text, short) => expect(shortReadyTime(text)).toBe(short));

// "Now" is 12:51. An estimate of 10 gives 10 - 2 to 10 + 3, so 8-13; for 1 the lower end is |1 -
// 2| = 1. Without an estimate the 12 minutes from 12:50 to 13:02 count, giving 10-15. An order
// placed at 12:46 is exactly five minutes old, which is enough to show a time of day instead of a
// range.
it.each([
  [{}, { leadtimeestimateminutes: 10 }, 'Ready in 8-13 Min'],
  [{}, { leadtimeestimateminutes: 1 }, 'Ready in 1-4 Min'],
  [{ deliverymode: 'dispatch' }, { leadtimeestimateminutes: 10 }, 'Arriving in 8-13 Min'],
  [{}, {}, 'Ready in 10-15 Min'],
  [{ readytime: null }, {}, ''],
  [{ readytime: '20250305 10:00' }, { leadtimeestimateminutes: 10 }, 'Ready Mar 5 at 10:00am'],
  [
    { deliverymode: 'dispatch', timeplaced: '20250304 12:46' },
    { leadtimeestimateminutes: 10 },
    'Arriving Mar 4 at 1:02pm',
  ],
  [{ timeplaced: '20250304 12:46', readytime: null }, { leadtimeestimateminutes: 10 }, ''],
])('says how long an order takes: %o %o', (order, basket, text) =>
  expect(leadTime(orderOf(order), new Basket(basket), at('12:51'))).toBe(text),
);

it('announces the order with the number that the guest knows', () => {
  expect(announcement(orderOf({ readytime: '20250304 17:30' }))).toBe(
    'Your order 123 is confirmed. pickup order, as soon as possible. Ready at 5:30 PM.',
  );
  // A blank `oloid` counts as missing, so the `id` is read out instead.
  const scheduled = orderOf({ oloid: ' ', timemode: 'advance', readytime: null });
  expect(announcement(scheduled)).toBe('Your order guid is confirmed. pickup order, scheduled for later.');
  // An unknown status must not be announced as confirmed.
  expect(announcement(orderOf({ status: 'Rejected' }))).toBe('Order Status: Rejected');
});

/**
 * Keeps the default status and ready time, so this table order is already started; `WAITING` is
 * the one that still waits for its guest.
 */
const TABLE = { deliverymode: 'dinein', timemode: 'manualfire' };
const WAITING = { ...TABLE, status: 'Pending Manual Fire', readytime: null };
const LATER = { timemode: 'advance', status: 'Scheduled', readytime: '20250304 17:30' };

// Placed at 12:50 plus eight minutes is 12:58, which outweighs a kitchen time of 12:53, so 12:57
// is still too early. For 17:30, nine minutes before is "Scheduled" and eight is "In Progress".
// The banner's status counts only while the order itself is waiting. A table order without a time
// is given five minutes from "now" on every call, so it completes only once `readyAt` holds the
// end fixed.
it.each<[string, object, OrderNews, string, string]>([
  ['before the time that the kitchen named', {}, {}, '13:01', 'In Progress'],
  ['at that time', {}, {}, '13:02', 'Completed'],
  ['within eight minutes of placing', { readytime: '20250304 12:53' }, {}, '12:57', 'In Progress'],
  ['finished early', { status: 'Completed' }, { status: 'In Progress' }, '12:52', 'Completed'],
  ['with a record that ran ahead', {}, { status: 'Completed' }, '12:59', 'In Progress'],
  ['canceled', { status: 'Canceled' }, { status: 'Completed' }, '14:00', 'Canceled'],
  ['with a status of another kind', { status: 'Rejected' }, {}, '14:00', 'Rejected'],
  ['for the drive-thru', { deliverymode: 'drivethru' }, {}, '12:55', 'In Progress'],
  ['with a driver, whatever the time', { deliverymode: 'dispatch' }, {}, '14:00', 'In Progress'],
  ['for later', LATER, {}, '17:21', 'Scheduled'],
  ['for later, shortly before its time', LATER, {}, '17:22', 'In Progress'],
  ['waiting for its guest', WAITING, {}, '15:00', 'Pending Manual Fire'],
  ['whose guest has set out', WAITING, { userIsOnTheWay: true }, '13:00', 'On The Way'],
  ['started in another tab', WAITING, { status: 'In Progress' }, '13:00', 'In Progress'],
  ['started on another device', TABLE, { status: 'On The Way', userIsOnTheWay: true }, '13:00', 'In Progress'],
  ['started, without a time', { ...TABLE, readytime: null }, {}, '15:00', 'In Progress'],
  ['started five minutes ago', { ...TABLE, readytime: null }, { readyAt: at('15:00') }, '15:00', 'Completed'],
])('tells how far an order is: %s', (_name, changes, news, time, progress) => {
  expect(orderProgress(orderOf(changes), news, at(time))).toBe(progress);
});

// The first rows pin the precedence: canceled beats archived, archived beats catering, and an
// unknown status beats catering too. Undefined stands for no heading, as for a dine-in order
// without a stage.
it.each<[string | undefined, object, Partial<HeadingFacts>]>([
  ['Order.header_message.canceled', { deliverymode: 'dinein', status: 'Canceled' }, { isArchived: true }],
  ['Order.header_message.archived', {}, { isArchived: true, isCatering: true }],
  ['Order.header_message.catering', {}, { isCatering: true }],
  ['Order Status: Rejected', { status: 'Rejected' }, { isCatering: true }],
  ['Order.header_message.dinein_received_desktop', { deliverymode: 'dinein' }, { stage: 'received' }],
  ['Order.header_message.dinein_without_number', { deliverymode: 'dinein', id: null }, { stage: 'received' }],
  [
    "We'll start your|Dine-In| order when you\u00a0arrive.",
    { deliverymode: 'dinein' },
    { stage: 'received', isMobileScreen: true },
  ],
  ['Order.header_message.dinein_ready', { deliverymode: 'dinein' }, { stage: 'ready', isMobileScreen: true }],
  [undefined, { deliverymode: 'dinein' }, { stage: null }],
  ['Order.header_message.carryout_desktop', {}, {}],
  ['Order.header_message.carryout_desktop_auth_asap', {}, { isSignedIn: true }],
  ["You're all set|for your|Carry-Out| order.", { deliverymode: 'curbside' }, { isMobileScreen: true }],
  ["You're all set for your Drive Thru order.", { deliverymode: 'drivethru' }, {}],
  ["You're all set for your order.", { deliverymode: 'locker' }, { handoff: '' }],
])('heads the page with %s', (text, order, facts) => {
  // Facts come last in the call below, so a row can override these defaults and the handoff name.
  const none = { stage: null, isArchived: false, isCatering: false, isMobileScreen: false, isSignedIn: false };
  const shown = heading({ ...none, handoff: 'Drive Thru', order: orderOf(order), ...facts });
  // The bars show where one part ends and the next begins; a heading with a key or a plain text
  // has no lines and is compared by that instead.
  const lines = shown?.lines && [...shown.lines, shown.handoff, shown.end].join('|');
  expect(shown?.key ?? shown?.text ?? lines).toBe(text);
});
