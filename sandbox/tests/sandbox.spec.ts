/*
 * Runs one sandbox server and checks it over HTTP, the way an ordering client would use it. The
 * hook before each test resets the world and sets its clock to the same minute, so that prices,
 * ready times and points can be compared exactly. Requests go through `ask`, which hands back
 * whatever was answered, or through `call`, which fails the test unless the request succeeded.
 * `bag` builds a filled basket from such calls, and the payment helpers make the body that submits
 * it. The bearer token is shared, so signing in changes who sends the requests that follow.
 */
import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import { createSandbox } from '../app.ts';
import type { Sandbox } from '../app.ts';

/** Answers are compared field by field. */
type Json = any;

let sandbox: Sandbox;
/**
 * `ask` reads this at each request. A test may put a refresh token here too, since renewing a
 * session takes it in the same header.
 */
let token = '';

before(async () => void (sandbox = await createSandbox()));
after(() => sandbox.close());
// The token is dropped first, so that the reset doesn't carry the session of the test before. The
// clock has to be set after the reset, because resetting the world lets its clock run in real time
// again.
beforeEach(async () => {
  token = '';
  await call('POST /sandbox/reset');
  await call('POST /sandbox/clock', { store: 1001, at: '20250304 12:10' }); // a Tuesday
});

/**
 * Takes the method and the path as one string, split at the space, so a path must not contain one.
 * The status isn't judged here: tests of refusals need the answer as it came. An answer without a
 * body stays an empty text, which `JSON.parse` would throw on.
 */
async function ask(what: string, body?: unknown): Promise<{ status: number; body: Json }> {
  const [method, path] = what.split(' ');
  const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) };
  const answer = await fetch(sandbox.address + path, {
    method,
    headers,
    body: body === undefined ? null : JSON.stringify(body),
  });
  const text = await answer.text();
  return { status: answer.status, body: text && JSON.parse(text) };
}

/**
 * For requests that must succeed, including the steps that merely prepare a test. The message
 * names the request and shows its answer, so a broken preparation isn't mistaken for the failure
 * of the thing under test.
 */
async function call(what: string, body?: unknown): Promise<Json> {
  const answer = await ask(what, body);
  assert.ok(answer.status < 300, `${what}: ${answer.status} ${JSON.stringify(answer.body)}`);
  return answer.body;
}

/**
 * Leaves the token behind for later requests. Tests that move the clock by more than the 1800
 * seconds of a session have to call it again before they ask for anything of the guest.
 */
async function signIn(email = 'dana.rivers@example.com'): Promise<Json> {
  const user = await call('POST /api/profiles/login', { email, password: 'Sandbox-Pass1' });
  token = user.authToken.token;
  return user;
}

interface Pick {
  product: number;
  quantity?: number;
  /** Chain numbers of the options. */
  options?: number[];
}

/**
 * The size has to be chosen: product 28 without an option is turned down with "Please make a
 * selection for Size.", as the test of single lines shows.
 */
const FRIES = { product: 28, options: [9401] };
const SODA = { product: 34, options: [9401] };
const WATER = { product: 39, quantity: 2 };
const CHILI = { product: 27 };

/**
 * Creates the basket, settles how it is handed over, then adds all picks in one batch. Returns the
 * path of the basket rather than its id, so that callers can append a step to it. An empty list of
 * picks is allowed and gives an empty basket.
 */
async function bag(store: number, picks: Pick[], mode = 'pickup'): Promise<string> {
  const { id } = await call('POST /api/olo/baskets/create', { vendorid: store });
  const path = `/api/olo/baskets/${id}`;
  // These two modes are chosen by sending an address, to `deliveryaddress` or `dispatchaddress`;
  // the others are set by name. Store 1008 gets an address of its own, and the other stores share
  // one.
  if (mode === 'delivery' || mode === 'dispatch') {
    const home = store === 1008 ? ['19 Lantern Court', '80699'] : ['845 Canal Street', '43091'];
    await call(`PUT ${path}/${mode}address`, { id: 0, streetaddress: home[0], zipcode: home[1] });
  } else await call(`PUT ${path}/deliverymode`, { deliverymode: mode });
  const products = await Promise.all(
    picks.map(async ({ product, quantity = 1, options = [] }) => {
      // Product ids are built from the store and the chain's number: 1001 * 1000 + 28 gives
      // 1001028. Option ids are looked up in the menu instead.
      const productid = store * 1000 + product;
      const { optiongroups } = await call(`GET /api/olo/products/${productid}/modifiers`);
      // Options can open further groups of options, so the tree is flattened to its full depth.
      // Without the recursion a pick could name an option of the first level only.
      const all = (groups: Json[]): Json[] =>
        groups.flatMap((group) => group.options.flatMap((option: Json) => [option, ...all(option.modifiers ?? [])]));
      // A chain number that the product doesn't have is dropped without a word here; it shows up
      // later as a missing choice or a wrong price.
      const choices = all(optiongroups)
        .filter(({ chainoptionid }) => options.includes(chainoptionid))
        .map(({ id }) => ({ choiceid: id, quantity: 1 }));
      return { productid, quantity, choices };
    }),
  );
  const { errors } = await call(`POST ${path}/products/batch`, { products });
  // Refused lines come back in a successful answer, so `call` alone wouldn't notice that a pick is
  // missing from the basket.
  assert.equal(errors, undefined);
  return path;
}

/**
 * Cuts the id off the end of the basket's path: "/api/olo/baskets/abc" becomes "POST
 * /api/pci/submit/abc".
 */
const submitPath = (basket: string) => `POST /api/pci/submit/${basket.split('/').pop()}`;
const card = (amount: number, token = 'pm_ok_visa_1111') => ({ billingmethod: 'creditcardtoken', token, amount });
const gift = (amount: number, number: string, pin = '1234') => ({
  billingmethod: 'storedvalue',
  amount,
  billingfields: [
    { name: 'number', value: number },
    { name: 'pin', value: pin },
  ],
});
/**
 * Each argument is one payment, so two arguments split the bill. Their amounts have to add up to
 * the total of the basket: 5 for a bag of 5.93 is refused with 916.
 */
const pay = (...billingaccounts: Json[]) => ({ emailaddress: 'guest@example.com', billingaccounts });

/**
 * Each row compares just the fields it names. Tax is rounded to cents and taken on the subtotal
 * before any discount: three portions at 5.49 are 16.47, the coupon takes 1.65, the tax is 1.32,
 * and 16.47 - 1.65 + 1.32 gives 16.14. Fees and tips aren't taxed: the courier row is 5.49 + 0.44
 * + 3.99 + 0.99 + 2 = 12.91.
 */
const TOTALS: [name: string, store: number, mode: string, picks: Pick[], steps: [string, unknown][], expected: Json][] =
  [
    [
      'a quantity with a priced option, 8 % tax',
      1001,
      'pickup',
      [{ product: 28, quantity: 3, options: [9403] }],
      [],
      { subtotal: 11.67, salestax: 0.93, total: 12.6 },
    ],
    ['prices of a dearer store', 1002, 'pickup', [CHILI], [], { subtotal: 6.04, salestax: 0.42, total: 6.46 }],
    [
      'a courier: fee, service fee and tip',
      1001,
      'dispatch',
      [CHILI],
      [['PUT tip', { amount: 2 }]],
      { customerhandoffcharge: 3.99, totalfees: 0.99, tip: 2, total: 12.91 },
    ],
    [
      'own drivers: dearer menu',
      1008,
      'delivery',
      [CHILI],
      [],
      { subtotal: 6.04, customerhandoffcharge: 2.99, totalfees: 0, total: 9.45 },
    ],
    [
      'no tip for pickup',
      1001,
      'pickup',
      [CHILI],
      [['PUT tip', { amount: 2 }]],
      { allowstip: false, tip: 0, total: 5.93 },
    ],
    ['catering: packaging fee', 6001, 'pickup', [{ product: 65 }], [], { subtotal: 34, totalfees: 2.5, total: 39.22 }],
    [
      'a discount is taken after tax, never below nothing',
      1001,
      'pickup',
      [WATER],
      [['PUT coupon', { couponcode: 'save5' }]],
      { subtotal: 3.58, discount: 3.58, salestax: 0.29, total: 0.29 },
    ],
    [
      'a percentage',
      1001,
      'pickup',
      [{ product: 27, quantity: 3 }],
      [['PUT coupon', { couponcode: 'TEN15' }]],
      { subtotal: 16.47, discount: 1.65, total: 16.14 },
    ],
  ];

test('totals', async (t) => {
  for (const [name, store, mode, picks, steps, expected] of TOTALS) {
    await t.test(name, async () => {
      const basket = await bag(store, picks, mode);
      // Puts the basket's path between the method and the step, so "PUT tip" becomes "PUT
      // /api/olo/baskets/…/tip". The steps run in order, each on the result of the one before.
      for (const [step, body] of steps) await call(step.replace(' ', ` ${basket}/`), body);
      const found = await call(`GET ${basket}`);
      // Reduces the basket to the expected keys. A field missing from the answer becomes undefined
      // and still fails the strict comparison.
      assert.deepEqual(Object.fromEntries(Object.keys(expected).map((key) => [key, found[key]])), expected);
    });
  }
});

/** The last request of each row is refused with this number; "{b}" is the basket. */
const REFUSALS: [num: number, store: number, picks: Pick[], requests: [string, unknown?][]][] = [
  [912, 1001, [], [['POST {b}/validate', {}]]],
  [911, 1001, [{ product: 41 }], [['POST {b}/validate', {}]]],
  [908, 1007, [CHILI], [['POST {b}/validate', {}]]],
  [908, 1006, [CHILI], [['POST {b}/validate', {}]]],
  [
    920,
    1001,
    [CHILI],
    [
      ['PUT {b}/deliverymode', { deliverymode: 'dispatch' }],
      ['POST {b}/validate', {}],
    ],
  ],
  [
    913,
    1008,
    [CHILI],
    [
      ['POST /sandbox/clock', { advance: 7200 }],
      ['PUT {b}/deliveryaddress', { streetaddress: '19 Lantern Court', zipcode: '80699' }],
      ['POST {b}/validate', {}],
    ],
  ],
  [
    210,
    1001,
    [CHILI],
    [
      ['POST /sandbox/settings', { busy: [1001] }],
      ['POST {b}/validate', {}],
    ],
  ],
  [910, 1001, [CHILI], [['PUT {b}/deliverymode', { deliverymode: 'curbside' }]]],
  [909, 1001, [CHILI], [['PUT {b}/dispatchaddress', { streetaddress: '12 juniper lane', zipcode: '43077' }]]],
  [907, 1002, [CHILI], [['PUT {b}/timewanted', { year: 2025, month: 3, day: 4, hour: 23, minute: 0 }]]],
  [907, 1001, [CHILI], [['PUT {b}/timewanted', { year: 2025, month: 3, day: 4, hour: 12, minute: 0 }]]],
  [901, 1001, [CHILI], [['PUT {b}/coupon', { couponcode: 'constructor' }]]],
  [902, 1001, [CHILI], [['PUT {b}/coupon', { couponcode: 'SUMMER' }]]],
  [903, 1001, [CHILI], [['PUT {b}/coupon', { couponcode: 'TEN15' }]]],
  [921, 1001, [CHILI], [['PUT {b}/tip', { amount: -1 }]]],
  [914, 1002, [CHILI], [['PUT {b}/customfields', { id: 22, value: 'Teal 3' }]]],
  [
    914,
    1002,
    [CHILI],
    [
      ['PUT {b}/deliverymode', { deliverymode: 'curbside' }],
      ['POST {submit}', pay(card(6.46))],
    ],
  ],
  [917, 1001, [CHILI], [['POST {b}/transfer', { vendorid: 1003 }]]],
  [919, 1001, [CHILI], [['POST {b}/transfer', { vendorid: 1005 }]]],
  [916, 1001, [CHILI], [['POST {submit}', pay(card(5))]]],
  [916, 1001, [CHILI], [['POST {submit}', pay(card(10.93), card(-5))]]],
  [915, 1001, [CHILI], [['POST {submit}', pay(card(5.93, 'pm_declined_visa_0002'))]]],
  [915, 1001, [CHILI], [['POST {submit}', pay(gift(5.93, '6006111122220005'))]]],
  [915, 1001, [CHILI], [['POST {submit}', pay(gift(3, '6006111122220005'), gift(2.93, '6006111122220005'))]]],
  [915, 1001, [CHILI], [['POST {submit}', pay(gift(5.93, '6006111122220100', '9999'))]]],
  [
    915,
    1001,
    [CHILI],
    [['POST {submit}', pay({ billingmethod: 'billingaccount', billingaccountid: 701, amount: 5.93 })]],
  ],
  [915, 1001, [CHILI], [['POST {submit}', pay({ billingmethod: 'cash', amount: 5.93 })]]],
  [
    209,
    1001,
    [CHILI],
    [
      ['POST {submit}', pay(card(5.93))],
      ['POST {submit}', pay(card(5.93))],
    ],
  ],
  [101, 1001, [CHILI], [['PUT {b}/loyaltyrewards/byref', { references: ['78'] }]]],
];

test('refusals', async (t) => {
  for (const [num, store, picks, requests] of REFUSALS) {
    const last = requests.at(-1)![0];
    await t.test(`${num} ${last}`, async () => {
      const basket = await bag(store, picks);
      // `submitPath` brings its own "POST", which is why the placeholder is replaced together with
      // the method in front of it.
      const filled = (request: string) => request.replace('{b}', basket).replace('POST {submit}', submitPath(basket));
      // All requests but the last have to succeed; otherwise a row could pass on a refusal that
      // came too early.
      for (const [request, body] of requests.slice(0, -1)) await call(filled(request), body);
      const refused = await ask(filled(last), requests.at(-1)![1]);
      assert.equal(refused.body.error?.num, num, JSON.stringify(refused.body));
      // Number 101 concerns a guest who isn't signed in and comes as 401; the other numbers in the
      // table come as 400.
      assert.equal(refused.status, num === 101 ? 401 : 400);
    });
    // One row marks store 1001 as busy, and rows after it order there too. The mark is lifted
    // outside the subtest, so a failed assertion in there doesn't skip it.
    await call('POST /sandbox/settings', { busy: [] });
  }
});

test('lines are refused one by one', async () => {
  // Ten bottles are in the bag already, so three more would make 13 and break the limit of 12.
  const basket = await bag(1001, [{ ...WATER, quantity: 10 }]);
  const products = [6, 28, 39, 61, 27].map((number) => ({ productid: 1_001_000 + number, quantity: 3 }));
  const { basket: after, errors } = await call(`POST ${basket}/products/batch`, { products });
  assert.deepEqual(
    errors.map(({ message }: Json) => message),
    [
      'Smokehouse Burger is sold out.',
      'Please make a selection for Size.',
      'An order can hold 12 of Bottled Water at most.',
      'This item is not available for this order.',
    ],
  );
  // The bottles from before and the chili, the last of the five: four refused lines neither undo
  // the batch nor stop it.
  assert.equal(after.products.length, 2);
});

test('gift cards, rewards and points are really spent, and come back with a cancelled order', async () => {
  await signIn();
  const basket = await bag(1001, [CHILI, SODA]);
  await call(`PUT ${basket}/loyaltyrewards/byref`, { references: ['bank-1'] });
  // A coupon is turned down while a reward is on the basket.
  assert.equal((await ask(`PUT ${basket}/coupon`, { couponcode: 'SAVE2' })).body.num, 904);
  // A time later in the day makes the order "Scheduled", which leaves room to edit it before it is
  // due.
  await call(`PUT ${basket}/timewanted`, { year: 2025, month: 3, day: 4, hour: 18, minute: 0 });
  const { total } = await call(`GET ${basket}`);
  assert.equal(total, 5.4); // 5.49 + 2.29 - 3.00 + 0.62

  const order = await call(submitPath(basket), pay(gift(4, '6006111122220020'), card(1.4)));
  const balance = async () => (await call(`GET /sandbox/state/card/6006111122220020`)).balance;
  const banked = async () => (await call('GET /sandbox/state/user/dana.rivers@example.com')).banked;
  // The gift card had 20 and paid 4; the reward used up the 3 dollars that were banked.
  assert.deepEqual([order.status, await balance(), await banked()], ['Scheduled', 16, 0]);

  const edited = await call(`POST /api/olo/orders/${order.id}/edit`);
  // Submitting the edited basket is what cancels the first order. This time a card pays
  // everything, so the gift card's 4 and the banked 3 must both be back afterwards.
  const paid = await call(`POST /api/pci/submit/${edited.id}`, pay(card(edited.total)));
  assert.equal((await call(`GET /api/olo/orders/${order.id}`)).status, 'Canceled');
  assert.deepEqual([await balance(), await banked()], [20, 3]);

  // Moves the clock from 12:10 to 18:10, past the wanted time, when the order can no longer be
  // cancelled. The session has run out by then as well, hence the second sign-in.
  await call('POST /sandbox/clock', { advance: 6 * 3600 });
  assert.equal((await ask(`POST /api/olo/orders/${paid.id}/cancel`, {})).body.num, 918);
  await signIn();
  const points = async () =>
    (await call('GET /api/punchh/api2/mobile/users/balance')).account_balance.redeemable_points;
  // The balance is read twice to show that asking for it doesn't credit the same orders again.
  assert.deepEqual([await points(), await points()], [820, 820]); // 640, 110 of the earlier order of the day, 70 for this one, each once
});

test('an order whose answer was lost is neither paid nor placed again', async () => {
  const basket = await bag(1001, [CHILI]);
  // The fault strikes after the request has been handled and cuts the connection, so the client
  // sees a failure although the order exists.
  await call('POST /sandbox/faults', { path: '/api/pci/submit/*', after: true, drop: true });
  await assert.rejects(ask(submitPath(basket), pay(card(5.93))));
  // The same number as for a basket submitted twice. The single mail in the outbox confirms that
  // one order was placed.
  assert.equal((await ask(submitPath(basket), pay(card(5.93)))).body.num, 209);
  assert.equal((await call('GET /sandbox/outbox')).length, 1);
});

test('rewards are redeemed once, in time, and only when they are for sale', async () => {
  await signIn();
  const redeem = async (fields: Json) => (await ask('POST /api/punchh/reward', fields)).status;
  assert.deepEqual(
    [await redeem({ reward_id: '77' }), await redeem({ reward_id: '77' }), await redeem({ redeemable_id: 59 })],
    [200, 400, 400],
  );
  await call('POST /sandbox/clock', { advance: 6 * 86_400 });
  // Without a fresh session the request could be refused for its token, and the test would say
  // nothing about the reward's time.
  await signIn();
  assert.equal(await redeem({ reward_id: '78' }), 400);
});

test('a bag moves to another store with what is sold there', async () => {
  const basket = await bag(1001, [{ product: 41 }, FRIES]);
  const { basket: moved, itemsnottransferred } = await call(`POST ${basket}/transfer`, { vendorid: 1010 });
  assert.deepEqual(itemsnottransferred, ['Peach Cobbler']);
  // The id changes from 1001028 to 1010028 with the store, while the chosen size is kept.
  assert.deepEqual([moved.products[0].productId, moved.products[0].choices.length, moved.subtotal], [1010028, 1, 3.63]);
});

test('sessions end, are renewed and hand the bag over', async () => {
  const basket = await bag(1001, [CHILI]);
  // Logs in directly instead of through `signIn`, because the basket's id has to travel along for
  // the guest to become its owner.
  const { authToken } = await call('POST /api/profiles/login', {
    email: 'new.guest@example.com',
    password: 'Sandbox-Pass1',
    basketId: basket.split('/').pop(),
  });
  assert.equal(
    (await call(`GET ${basket.replace('/api/olo/baskets', '/sandbox/state/basket')}`)).owner,
    'new.guest@example.com',
  );

  token = authToken.token;
  // One second more than a session lasts. The guest's own profile is then closed, but the list of
  // stores still answers a request that carries the old token.
  await call('POST /sandbox/clock', { advance: 1801 });
  assert.equal((await ask('GET /api/profiles')).status, 401);
  assert.equal((await ask('GET /api/stores')).status, 200);
  token = authToken.refreshToken;
  // The refresh token is sent as the bearer here; only then is it replaced by the new session's
  // token.
  token = (await call('POST /api/profiles/refresh', {})).token;
  await call('GET /api/olo/users/null/recentorders');
  await call('DELETE /api/profiles/logout');
  // Logging out has to end the refresh token as well, or a session could be revived with it.
  token = authToken.refreshToken;
  assert.equal((await ask('POST /api/profiles/refresh', {})).status, 401);
});

test('an order follows the clock', async () => {
  const basket = await bag(1001, [CHILI], 'dispatch');
  const { total } = await call(`GET ${basket}`);
  const { id, readytime } = await call(submitPath(basket), pay(card(total)));
  assert.equal(readytime, '20250304 12:45');
  const steps = [];
  // Reads first and moves on afterwards, so the readings fall at 12:10, 12:19, 12:28, 12:37 and
  // 12:46. Only the last lies past the ready time of 12:45.
  for (let step = 0; step < 5; step++) {
    const { deliveries } = await call(`GET /api/olo/orders/${id}/deliverystatus`);
    steps.push(`${(await call(`GET /api/olo/orders/${id}`)).status}, ${deliveries[0].status}`);
    await call('POST /sandbox/clock', { advance: 9 * 60 });
  }
  assert.deepEqual(steps, [
    'In Progress, Pending',
    'In Progress, Assigned',
    'In Progress, Picked Up',
    'In Progress, On The Way',
    'Completed, Delivered',
  ]);
});

test('an order keeps its hour on the day the clocks change', async () => {
  // The afternoon before clocks in the United States go forward. A ready time counted in days of
  // 24 hours would be off by one hour the next morning.
  await call('POST /sandbox/clock', { store: 1001, at: '20250308 15:00' });
  const basket = await bag(1001, [CHILI]);
  await call(`PUT ${basket}/timewanted`, { year: 2025, month: 3, day: 9, hour: 11, minute: 0 });
  const { id } = await call(submitPath(basket), pay(card(5.93)));
  await call('POST /sandbox/clock', { store: 1001, at: '20250309 10:59' });
  const { readytime, status } = await call(`GET /api/olo/orders/${id}`);
  assert.deepEqual([readytime, status], ['20250309 11:00', 'In Progress']);
  await call('POST /sandbox/clock', { advance: 60 });
  assert.equal((await call(`GET /api/olo/orders/${id}`)).status, 'Completed');
});

test('faults hit as often as told, in the words of each service', async () => {
  await call('POST /sandbox/faults', { path: '/api/olo/**', num: 210, skip: 1, times: 1 });
  await call('POST /sandbox/faults', { path: '/api/stores/*', merge: { name: 'Elsewhere' }, times: null });
  const menu = 'GET /api/olo/restaurants/1001/disclaimers';
  // The requests are awaited one after another, because the fault counts them: the first is
  // skipped, the second is hit, and the third finds the fault used up.
  const found = [await ask(menu), await ask(menu), await ask(menu)];
  assert.deepEqual(
    found.map(({ status }) => status),
    [200, 400, 200],
  );
  assert.equal(found[1].body.error.message, 'We are very busy right now. Please choose a later time.');
  assert.equal((await call('GET /api/stores/1001')).name, 'Elsewhere');
  // The log shows the status that the client got, including the refusal made by the fault.
  assert.deepEqual(
    (await call('GET /sandbox/requests?path=/api/olo/**')).map(({ status }: Json) => status),
    [200, 400, 200],
  );
});
