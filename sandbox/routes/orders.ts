/*
 * Lets a placed order be read, edited, canceled, started, or marked as arrived. Handlers find the
 * order with `orderOf`, and those that change something check its status first. Editing leaves the
 * order alone and opens a new basket that remembers which order it replaces. Most refusals are
 * thrown, but manual firing reports its own as an answer with `success` false.
 */
import type { FastifyInstance } from 'fastify';
import { refusal } from '../refusal.ts';
import { body, params, records, textOrNull } from '../request.ts';
import { newBasket } from '../rules/baskets.ts';
import { isMode, offers } from '../rules/modes.ts';
import { cancelOrder, deliveryStatus, fireOrder, isEditable, orderOf, orderRecord, statusOf } from '../rules/orders.ts';
import { basketRecord } from '../rules/totals.ts';
import type { World } from '../world.ts';

const PENDING = 'Pending Manual Fire';

export function orderRoutes(api: FastifyInstance, world: World): void {
  api.get('/api/olo/orders/:order', (request) => orderRecord(world, orderOf(world, params(request)['order'])));
  api.get('/api/olo/orders/:order/deliverystatus', (request) => ({
    deliveries: deliveryStatus(world, orderOf(world, params(request)['order'])),
  }));

  api.post('/api/olo/orders/:order/edit', (request) => {
    const order = orderOf(world, params(request)['order']);
    if (!isEditable(world, order)) throw refusal(918);
    // Lines are copied under new ids, so setting a field on a basket line does not change the
    // order's line.
    const lines = order.lines.map((line) => ({ ...line, id: world.nextId() }));
    const basket = newBasket(world, order.store, order.owner, lines);
    // The custom fields turn from a list into an object keyed by field id, and `replaces` keeps
    // the link back to the old order.
    Object.assign(basket, {
      mode: order.mode,
      timemode: order.timemode,
      wanted: order.ready,
      address: order.bill.deliveryaddress,
      fields: Object.fromEntries(order.bill.customfields.map(({ id, value }) => [id, value])),
      replaces: order.id,
    });
    return basketRecord(world, basket);
  });

  api.post('/api/olo/orders/:order/cancel', (request) => {
    const order = orderOf(world, params(request)['order']);
    // An order waiting to be fired may be canceled even where it can no longer be edited.
    if (!isEditable(world, order) && statusOf(world, order) !== PENDING) throw refusal(918);
    cancelOrder(world, order);
    return orderRecord(world, order);
  });

  api.post('/api/olo/orders/:order/arrival', (request) => {
    const order = orderOf(world, params(request)['order']);
    if (statusOf(world, order) === 'Canceled') throw refusal(918);
    order.hasArrived = true;
    return orderRecord(world, order);
  });

  api.post('/api/olo/orders/byid/:order/manualfire', (request) => {
    const order = orderOf(world, params(request)['order']);
    const { handoffmode, customfieldvalues } = body(request);
    // The record is built when `answer` is called, so the last call shows the order after firing.
    const answer = (success: boolean, message: string | null) => ({
      order: orderRecord(world, order),
      success,
      message,
    });
    if (statusOf(world, order) === 'Canceled') return answer(false, 'This order has been canceled.');
    if (statusOf(world, order) !== PENDING) return answer(false, 'This order has already been started.');
    if (handoffmode) {
      const store = world.store(world.seed(order.store));
      // Checked before anything is written, so a refused mode leaves the order as it was.
      if (!isMode(handoffmode) || !offers(store, handoffmode)) {
        return answer(false, 'This location does not offer that way to get your order.');
      }
      order.mode = handoffmode;
    }
    for (const { id, value } of records(customfieldvalues)) {
      // Ids are compared as numbers, and values for a field the order does not have are ignored.
      const field = order.bill.customfields.find((entry) => entry.id === Number(id));
      if (field) field.value = textOrNull(value);
    }
    fireOrder(world, order);
    return answer(true, null);
  });
}
