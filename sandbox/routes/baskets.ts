/*
 * Serves the life of a basket: starting one, changing it and moving it to another store. Changes
 * run through one wrapper that finds the basket, settles its owner, marks it as changed and
 * answers with the fresh record unless the change has an answer of its own. The helpers below
 * check first and write afterwards, so a refusal thrown by a check leaves the part in question as
 * it was. Coupon and reward exclude each other, and mode, address and wanted time are kept in
 * step.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Address, Fields, Mode } from '../records.ts';
import { Refusal, refusal } from '../refusal.ts';
import { body, guestOf, params, records, signedIn, text, textOrNull } from '../request.ts';
import { basketFrom, basketOf, checkOrdering, firstMode, newBasket } from '../rules/baskets.ts';
import { checkAddress, checkBasket, checkMode, timeFits } from '../rules/checks.ts';
import { lineFault, moveLines } from '../rules/lines.ts';
import { isDelivery, isMode } from '../rules/modes.ts';
import { cents } from '../rules/money.ts';
import { orderOf } from '../rules/orders.ts';
import { delivers } from '../rules/places.ts';
import { rewardedProduct, usableRewards } from '../rules/rewards.ts';
import { wallInstant } from '../rules/time.ts';
import { basketRecord, customFields } from '../rules/totals.ts';
import { RESTAURANT_MENU } from '../seed/menu.ts';
import { COUPONS } from '../seed/payment.ts';
import type { Basket, Line } from '../state.ts';
import type { World } from '../world.ts';

/** Changes a basket on behalf of a request and answers it anew. */
type Change = (basket: Basket, fields: Fields, request: FastifyRequest) => Fields | void;

export function basketRoutes(api: FastifyInstance, world: World): void {
  creation(api, world);

  // Registers one route below a basket's path. The callback edits the basket in place; what it
  // returns replaces the usual record, and returning nothing sends the record.
  const change = (method: 'POST' | 'PUT' | 'DELETE', path: string, apply: Change) =>
    api.route({
      method,
      url: `/api/olo/baskets/:basket/${path}`,
      handler: (request) => {
        const basket = basketOf(world, params(request)['basket']);
        const guest = guestOf(world, request);
        // A basket started without a guest goes to the first signed-in guest who changes it; an
        // owner already set stays.
        basket.owner ??= guest?.profile.userId ?? null;
        // The mark is renewed before the change runs, so a refused change renews it too.
        basket.changed = world.nextId();
        return apply(basket, body(request), request) ?? basketRecord(world, basket);
      },
    });

  // Reading stays outside the wrapper, so it neither claims the basket nor marks it as changed.
  api.get('/api/olo/baskets/:basket', (request) =>
    basketRecord(world, basketOf(world, params(request)['basket'], false)),
  );
  change('POST', 'validate', (basket) => checkBasket(world, basket));
  change('POST', 'transfer', (basket, { vendorid }) => transfer(world, basket, Number(vendorid)));

  change('POST', 'products/batch', (basket, { products }) => addLines(world, basket, records(products), false));
  change('PUT', 'products/batch', (basket, { products }) => addLines(world, basket, records(products), true));
  change('DELETE', 'products/:line', (basket, _, request) => {
    const id = Number(params(request)['line']);
    // Without this test, removing an unknown line would look like a success, since the filter
    // would simply drop nothing.
    if (!basket.lines.some((line) => line.id === id)) throw refusal(900);
    basket.lines = basket.lines.filter((line) => line.id !== id);
  });

  change('PUT', 'deliverymode', (basket, { deliverymode }) => {
    if (!isMode(deliverymode)) throw refusal(910, { mode: text(deliverymode) });
    // Runs while the old mode is still set, so a refusal leaves mode and address alone.
    checkMode(world, basket, deliverymode);
    basket.mode = deliverymode;
    if (!isDelivery(deliverymode)) basket.address = null;
  });
  change('PUT', 'deliveryaddress', (basket, fields) => setAddress(world, basket, 'delivery', fields));
  change('PUT', 'dispatchaddress', (basket, fields) => setAddress(world, basket, 'dispatch', fields));

  change('PUT', 'timewanted', (basket, fields) => setTime(world, basket, fields));
  change('DELETE', 'timewanted', (basket) => {
    basket.timemode = 'asap';
    basket.wanted = null;
  });

  change('PUT', 'customfields', (basket, fields) => setCustomField(world, basket, fields));
  change('DELETE', 'customfields/:field', (basket, _, request) => {
    basket.fields[Number(params(request)['field'])] = null;
  });

  change('PUT', 'tip', (basket, { amount }) => {
    const tip = Number(amount);
    // Written as a negated range so that NaN, which fails both comparisons, is refused along with
    // negative and infinite amounts. Zero passes.
    if (!(tip >= 0 && tip < Infinity)) throw refusal(921);
    basket.tip = cents(tip);
  });

  // Codes are looked up in upper case, so a guest may type them in any case.
  change('PUT', 'coupon', (basket, { couponcode }) => setCoupon(world, basket, text(couponcode).toUpperCase()));
  change('DELETE', 'coupon', (basket) => {
    basket.coupon = null;
  });

  change('PUT', 'loyaltyrewards/byref', (basket, { references }, request) => {
    // Replaces any earlier owner, because setReward reads the guest from the basket's owner. It
    // must therefore come first.
    basket.owner = signedIn(world, request).profile.userId;
    setReward(world, basket, Array.isArray(references) ? references.map(text) : []);
  });
  change('DELETE', 'loyaltyrewards/:reward', (basket, _, request) => {
    // With no reward in the basket the left side is undefined, which equals no number, so that
    // case is refused as well.
    if (basket.reward?.id !== Number(params(request)['reward'])) throw refusal(900);
    basket.reward = null;
  });

  change('PUT', 'referrals', (basket, { referrals }) => {
    const given = records(referrals);
    // One expired referral turns down the whole list, and the referrals stored earlier stay.
    if (given.some(({ token }) => token === 'expired')) throw refusal(14);
    basket.referrals = given;
    return { success: true };
  });
}

/**
 * These routes have no basket to look up yet, so they do not use the wrapper. The owner is the
 * signed-in guest, or null.
 */
function creation(api: FastifyInstance, world: World): void {
  const owner = (request: FastifyRequest) => guestOf(world, request)?.profile.userId ?? null;

  api.post('/api/olo/baskets/create', (request) => {
    const store = world.seed(body(request)['vendorid']).id;
    checkOrdering(world, store);
    return basketRecord(world, newBasket(world, store, owner(request)));
  });
  api.post('/api/olo/baskets/createfromorder', (request) => {
    const { id, ignoreunavailableproducts } = body(request);
    const order = orderOf(world, text(id));
    return basketRecord(world, basketFrom(world, order, owner(request), ignoreunavailableproducts === true));
  });
  api.post('/api/olo/baskets/createfromfave', (request) => {
    // Favourites are searched in the guest's own list, so a session is required, unlike for the
    // other two ways to start a basket.
    const guest = signedIn(world, request);
    const { faveid, ignoreunavailableproducts } = body(request);
    const favourite = guest.favourites.find(({ id }) => id === Number(faveid));
    if (!favourite) throw refusal(900);
    return basketRecord(world, basketFrom(world, favourite, owner(request), ignoreunavailableproducts === true));
  });
}

/** Adds lines, or replaces those named by their id. Refused ones are listed, the others are in. */
function addLines(world: World, basket: Basket, products: Fields[], replace: boolean): Fields {
  const errors: Fields[] = [];
  for (const entry of products) {
    // When replacing, productid holds the id of a basket line, not of a product; the product then
    // comes from the old line.
    const old = replace ? basket.lines.find(({ id }) => id === Number(entry['productid'])) : undefined;
    const productId = Number(old?.productId ?? entry['productid']);
    // A product id is the store's id times 1000 plus the product's number: 12034 is product 34 of
    // store 12. An id from another store gives no product, which is left to lineFault to judge.
    const product = Math.floor(productId / 1000) === basket.store ? world.product(productId, basket.mode) : undefined;
    const quantity = Number(entry['quantity'] ?? 1);
    const choices = records(entry['choices']).map((choice) => ({
      optionid: Number(choice['choiceid']),
      quantity: Number(choice['quantity'] ?? 1),
    }));
    // Leaves out the line being replaced, so its old quantity is not counted. With lines of 2 and
    // 3, changing the 3 to 4 passes 2 as already in the bag. Lines added earlier in the same batch
    // do count, as basket.lines is read anew for every entry.
    const others = basket.lines.filter((line) => line !== old && line.productId === productId);
    const inBag = others.reduce((count, line) => count + line.quantity, 0);
    const fault =
      replace && !old ? 'This item is no longer in your bag.' : lineFault(product, quantity, choices, inBag);
    if (fault) {
      errors.push({ num: 911, message: fault, productid: Number(entry['productid']) });
      continue;
    }
    // A replaced line keeps its id, so the page can go on naming it in later requests.
    const line: Line = {
      id: old?.id ?? world.nextId(),
      productId,
      quantity,
      choices,
      specialinstructions: textOrNull(entry['specialinstructions']),
      recipient: textOrNull(entry['recipient']),
    };
    // A replacement keeps its place in the list; a new line goes to the end.
    basket.lines = old ? basket.lines.map((item) => (item === old ? line : item)) : [...basket.lines, line];
  }
  // With no faults the length is 0, which spreads to nothing, so the errors key is absent rather
  // than empty.
  return { basket: basketRecord(world, basket), ...(errors.length && { errors }) };
}

function setAddress(world: World, basket: Basket, mode: Mode, fields: Fields): void {
  checkMode(world, basket, mode);
  // Coordinates sent as text become null instead of being converted.
  const coordinate = (value: unknown) => (typeof value === 'number' ? value : null);
  const address: Address = {
    id: Number(fields['id']) || world.nextId(),
    building: textOrNull(fields['building']),
    streetaddress: text(fields['streetaddress']),
    city: text(fields['city']),
    state: text(fields['state']),
    statename: textOrNull(fields['statename']),
    zipcode: text(fields['zipcode']),
    phonenumber: textOrNull(fields['phonenumber']),
    specialinstructions: textOrNull(fields['specialinstructions']),
    isdefault: fields['isdefault'] === true,
    latitude: coordinate(fields['latitude']),
    longitude: coordinate(fields['longitude']),
  };
  // Both checks come before the two writes below, so address and mode change together or not at
  // all.
  checkAddress(world.seed(basket.store), address);
  basket.address = address;
  basket.mode = mode;
}

function setTime(world: World, basket: Basket, fields: Fields): void {
  const seed = world.seed(basket.store);
  // This kind of order has no moment of its own, so the wanted time is cleared and no time fields
  // are read.
  if (fields['ismanualfire'] === true) {
    if (!world.store(seed).supportsmanualfire) throw refusal(910, { mode: 'ordering ahead for dine-in' });
    basket.timemode = 'manualfire';
    basket.wanted = null;
    return;
  }
  // The parts are wall-clock time in the store's zone, in the order the conversion takes them. A
  // missing part becomes NaN.
  const wall = ['year', 'month', 'day', 'hour', 'minute'].map((key) => Number(fields[key]));
  const at = wallInstant(wall, seed.zone);
  if (Number.isNaN(at) || !timeFits(world, seed, basket.mode, at)) throw refusal(907);
  basket.timemode = 'advance';
  basket.wanted = at;
}

function setCustomField(world: World, basket: Basket, { id, value }: Fields): void {
  const field = customFields(world, basket).find((entry) => entry.id === Number(id));
  if (!field) throw refusal(900);
  const given = textOrNull(value);
  // A blank value skips the pattern and clears the field. The pattern may match anywhere in the
  // text unless it has its own anchors.
  if (given && field.validationregex && !new RegExp(field.validationregex).test(given)) {
    // The table's text for 914 says the field is required, so the text is given here instead.
    throw new Refusal(914, `${field.label} is not valid.`);
  }
  basket.fields[field.id] = given;
}

function setCoupon(world: World, basket: Basket, code: string): void {
  // Looks at the table's own keys alone, so a name inherited by every object does not count as a
  // coupon.
  const coupon = Object.hasOwn(COUPONS, code) ? COUPONS[code] : undefined;
  if (!coupon) throw refusal(901);
  if (coupon.expired) throw refusal(902);
  if (basket.reward) throw refusal(904);
  // A subtotal equal to the minimum is enough: with a minimum of 15, 15 passes and 14.99 is
  // refused.
  if (coupon.minimum && basketRecord(world, basket).subtotal < coupon.minimum) {
    throw refusal(903, { amount: coupon.minimum });
  }
  basket.coupon = code;
}

/** The same reference named several times is one reward of several units. */
function setReward(world: World, basket: Basket, references: string[]): void {
  // The set drops repeats: a, a leaves one reference and no others, while a, b leaves one over and
  // is refused below.
  const [reference, ...others] = new Set(references);
  // The route has just set the owner to a signed-in guest, which is what the non-null assertion
  // relies on.
  const guest = world.guests.get(basket.owner ?? '')!;
  if (basket.coupon) throw refusal(904);
  // Naming the reward already in the basket again is allowed; it then gets a new id.
  if (others.length || (basket.reward && basket.reward.reference !== reference)) throw refusal(906);
  if (!usableRewards(world, guest).some((reward) => reward.reference === reference)) {
    throw new Refusal(906, 'This reward is no longer available.');
  }
  const product = rewardedProduct(reference);
  // Compares the number without its store part, so 12034 meets a reward for product 34 at
  // whichever store the basket is.
  if (product && !basket.lines.some(({ productId }) => productId % 1000 === product)) {
    const category = RESTAURANT_MENU.find(({ products }) => products.some(({ number }) => number === product));
    throw refusal(905, { category: category?.name ?? 'the menu' });
  }
  basket.reward = { id: world.nextId(), reference };
}

/** Takes the bag to another store: what that store lacks stays behind, and so do discounts and the tip. */
function transfer(world: World, basket: Basket, storeId: number): Fields {
  const seed = world.seed(storeId);
  const store = world.store(seed);
  checkOrdering(world, storeId);
  // The last check that can refuse the transfer itself; from here on the basket is altered.
  if (!store.supportsbaskettransfers) throw refusal(917);

  const { lines, left } = moveLines(world, basket.lines, storeId, basket.mode);
  const { address, mode } = basket;
  // The new store must be in place before checkMode is given the basket.
  Object.assign(basket, { store: storeId, lines, coupon: null, reward: null, tip: 0 });
  try {
    checkMode(world, basket, mode);
    // This refusal does not reach the guest: the catch below takes it, as it takes one from
    // checkMode, and falls back to the new store's first mode without an address.
    if (isDelivery(mode) && address && !delivers(seed, address)) throw refusal(909);
  } catch {
    basket.mode = firstMode(world, storeId);
    basket.address = null;
  }
  // Judged after the mode is settled, since timeFits depends on it. A time that does not fit the
  // new store turns into as soon as possible; a basket already set to that is just set again.
  const keepsTime =
    basket.timemode === 'manualfire'
      ? store.supportsmanualfire
      : basket.timemode === 'advance' && timeFits(world, seed, basket.mode, basket.wanted ?? 0);
  if (!keepsTime) Object.assign(basket, { timemode: 'asap', wanted: null });
  return { basket: basketRecord(world, basket), itemsnottransferred: left };
}
