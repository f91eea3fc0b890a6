/*
 * Runs the ordering, location, content, loyalty and profile clients against a sandbox server and
 * checks the models that come back. One server serves the whole suite, while its data and the
 * Angular injector are set up again before each test, so expectations may rely on starting values
 * such as 640 points. Within a test the steps build on each other: ids and models from one answer
 * feed the next call, so moving or dropping a step changes what later ones meet. Helpers cover
 * signing in, filling a bag and paying.
 */
import { TestBed } from '@angular/core/testing';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { DeliveryAddress } from '../../core/models/places/delivery-address';
import { Login } from '../../core/models/guests/login';
import { OAuthToken } from '../../core/models/guests/oauth-token';
import { PunchhRedeemable } from '../../core/models/loyalty/punchh-redeemable';
import { TimeWanted } from '../../core/models/basket/time-wanted';
import type { User } from '../../core/models/guests/user';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { ProfileApiService } from '../identity/profile-api-service';
import { PunchhApiService } from '../loyalty/punchh-api-service';
import { CustomOloOrderingService } from './custom-olo-ordering-service';
import { QuorvaCMSService } from './quorva-cms-service';
import { QuorvaLocationService } from './quorva-location-service';

const LINDEN_GROVE = 1001;
const HARBOR_STREET = 1002;
const UNION_DEPOT = 1004;
const HOME = new DeliveryAddress({
  streetaddress: '12 Juniper Lane',
  city: 'Linden Grove',
  state: 'OH',
  zipcode: '43091',
});
/**
 * Holds no amount, because the total is known only once a bag is filled; `pay` adds it. The scheme
 * 11 is the first of the two that the sandbox offers for a bag.
 */
const CARD = {
  billingmethod: 'creditcardtoken',
  billingschemeid: 11,
  token: 'pm_ok_visa_1111',
  cardtype: 'visa',
  cardlastfour: '1111',
};

/**
 * Product ids carry their store: number 32 gives 1001 * 1000 + 32 = 1001032. These lines therefore
 * fit only bags opened at Linden Grove.
 */
const line = (number: number) => ({ productid: LINDEN_GROVE * 1000 + number, quantity: 1, choices: [] });
const ids = (records: { id?: unknown }[]) => records.map(({ id }) => id);

/** Every call to the back end that the app's screens make, against the sandbox and through the whole chain. */
describe('API clients and the back end', () => {
  let sandbox: RunningSandbox;
  let ordering: CustomOloOrderingService;

  beforeAll(async () => (sandbox = await RunningSandbox.start()));
  afterAll(() => sandbox.stop());

  // The reset has to finish before a test sends anything, or orders and points from the test
  // before would shift the expected numbers. Services are injected anew as well, so no answer
  // cached by an earlier test can stand in for a call.
  beforeEach(async () => {
    await sandbox.reset();
    TestBed.configureTestingModule({ providers: facadeProviders });
    ordering = TestBed.inject(CustomOloOrderingService);
  });

  // The user is needed in two ways: ordering calls take it as an argument, while the loyalty calls
  // get none and depend on what is in the state. That is why the token and the user are dispatched
  // as well as returned.
  async function signIn(): Promise<User> {
    const login = new Login({ login: 'dana.rivers@example.com', password: 'Sandbox-Pass1' });
    const user = await TestBed.inject(ProfileApiService).login(login);
    TestBed.inject(StateDispatcher).dispatch('AUTHENTICATE_OAUTH', new OAuthToken(user.authToken));
    TestBed.inject(StateDispatcher).dispatch('AUTHENTICATE', user);
    return user;
  }

  // Gives only the id, so a caller that needs the total or the products reads the bag again. The
  // bag is opened at Linden Grove because `line` builds ids for that store.
  async function bagWith(...numbers: number[]): Promise<string> {
    const { id } = await ordering.createBasket(LINDEN_GROVE);
    await ordering.addToBasket(
      id!,
      numbers.map((number) => line(number)),
    );
    return id!;
  }

  // Reads the bag just before paying, so that coupons, tips or other changes made since it was
  // filled are in the amount. The promise is handed on, which lets a test expect a refused payment
  // as a rejection.
  const pay = async (basketId: string, payment: object = CARD) => {
    const { total } = await ordering.getBasket(basketId, true);
    const guest = {
      firstname: 'Sam',
      lastname: 'Field',
      emailaddress: 'sam@example.com',
      contactnumber: '(555) 234 5678',
    };
    // The amount comes after the spread, so the total just read wins over one that the payment
    // might bring along.
    return ordering.submitBasket(basketId, { ...guest, billingaccounts: [{ ...payment, amount: total }] });
  };

  it('finds stores and places', async () => {
    const locations = TestBed.inject(QuorvaLocationService);
    const near = await locations.search(40.06, -82.94);
    expect(near[0]).toMatchObject({ id: LINDEN_GROVE, isOpen: true });
    expect(ids(near)).not.toContain(1012); // hidden by the settings
    expect(ids(await locations.locations())).toContain(UNION_DEPOT);
    // A number, the same number as text and the store's name in an address must all lead to the
    // store with its menu.
    for (const known of [LINDEN_GROVE, String(LINDEN_GROVE), 'linden-grove']) {
      expect((await locations.location(known))?.menu?.categories.length).toBeGreaterThan(5);
    }
    // An unknown store is an ordinary result, undefined instead of a rejection. Text with dots and
    // slashes has to end the same way: it counts as the name of a store and must not lead to
    // another endpoint.
    for (const unknown of [99, 'nowhere', '../../profiles', '..'])
      expect(await locations.location(unknown)).toBeUndefined();
    // The reference is a different value from the id: "103" belongs to the store with id 1003.
    expect((await locations.locationByRef('103'))?.id).toBe(1003);

    const suggestions = await locations.placesSearch('12 juniper&country=US,CA');
    expect(suggestions).toHaveLength(2);
    expect(suggestions[0].geocodeResponse?.parsedAddress?.isComplete()).toBe(true);
    // A place search without a match gives an empty list, whereas the address search below gives
    // undefined, so callers have to test the two differently.
    expect(await locations.placesSearch('port alder&country=US')).toEqual([]);
    expect((await locations.geocodeSearch('845 canal&country=US,CA'))[0].latitude).toBeCloseTo(40.048);
    expect((await locations.addressSearch('19 Lantern Court, Cedar Heights'))?.[0].id).toBe(1008);
    expect(await locations.addressSearch('no such street')).toBeUndefined();
  });

  it('reads menus and notices', async () => {
    const menu = await ordering.menu(LINDEN_GROVE);
    expect(menu.categories[0].products.map(({ name }) => name)).toContain('Smokehouse Burger'); // sold out, and shown as such
    const groups = await ordering.modifier(LINDEN_GROVE, menu.categories[0].products[0]);
    expect(groups[0].description).toBe('Choose Your Bun');
    expect((await ordering.disclaimers(LINDEN_GROVE)).disclaimers).toHaveLength(2);
    expect((await TestBed.inject(QuorvaCMSService).getModalPopupCMS()).content.length).toBeGreaterThan(2);
  });

  it('changes a bag in every way, and moves it', async () => {
    const { id } = await ordering.createBasket(LINDEN_GROVE);
    const basket = id!;
    // Three lines go in, two products and one error come out: a refused line doesn't undo the
    // others. The response transformer puts the errors into the basket, which is why they can be
    // read from the model.
    const filled = await ordering.addToBasket(basket, [line(32), line(33), line(6)]);
    expect(filled.products.map(({ name }) => name)).toEqual(['Mashed Potatoes', 'Green Beans']);
    expect(filled.errors).toHaveLength(1);
    expect(filled.restaurant?.id).toBe(LINDEN_GROVE);

    const [potatoes, beans] = filled.products;
    // A line already in the bag is addressed by its own id, so `productid` from `line(32)`,
    // 1001032, is overwritten with the id the bag gave it, while `productId` keeps the menu's
    // product. The quantity 3 likewise replaces the 1, being written later.
    const changed = { ...line(32), productid: potatoes.id, productId: potatoes.productId, quantity: 3 };
    expect((await ordering.updateInBasket(basket, [changed])).products[0].quantity).toBe(3);
    expect((await ordering.deleteFromBasket(basket, { id: beans.id! })).products).toHaveLength(1);

    expect((await ordering.deliveryMode(basket, 'dinein')).deliverymode).toBe('dinein');
    expect((await ordering.dispatchAddress(basket, HOME)).deliveryaddress?.streetaddress).toBe(HOME.streetaddress);
    expect((await ordering.applyTip(basket, 2)).tip).toBe(2);
    // One day ahead, in milliseconds, so that the time wanted lies in the future at whatever hour
    // the test runs. Only the date is taken from it; the hour is set to 12 below. `getMonth`
    // counts from 0, hence the 1 added to the month.
    const noon = new Date(Date.now() + 86_400_000);
    const time = new TimeWanted({
      year: noon.getFullYear(),
      month: noon.getMonth() + 1,
      day: noon.getDate(),
      hour: 12,
      minute: 0,
    });
    expect((await ordering.timeWanted(basket, time)).timemode).toBe('advance');
    expect((await ordering.asap(basket)).timemode).toBe('asap');
    expect((await ordering.applyCoupon(basket, 'save2')).discount).toBe(2);
    expect((await ordering.removeCoupon(basket)).discount).toBe(0);
    expect((await ordering.validate(await ordering.getBasket(basket))).id).toBe(basket);
    expect(await ordering.submitBasketReferralCode(basket, 'abc')).toEqual({ success: true });
    // The failure arrives as received, with the HTTP status and the server's own number in the
    // body, so callers can tell refusals apart by `num`.
    await expect(ordering.submitBasketReferralCode(basket, 'expired')).rejects.toMatchObject({
      status: 400,
      error: { num: 14 },
    });

    // From here on the bag belongs to Harbor Street. The model must carry the new store, and the
    // custom fields used next come from the answer to the change of mode made there.
    expect((await ordering.transfer(basket, HARBOR_STREET)).restaurant?.id).toBe(HARBOR_STREET);
    const [field] = (await ordering.deliveryMode(basket, 'curbside')).customfields!;
    expect(
      (await ordering.updateCustomField({ ...field, value: 'Wagon' } as typeof field, basket)).customfields![0].value,
    ).toBe('Wagon');
    // Deleting empties the value but leaves the field in the list, so index 0 still finds it.
    expect((await ordering.deleteCustomField(field, basket)).customfields![0].value).toBeNull();
    await expect(ordering.deliveryAddress(basket, HOME)).rejects.toMatchObject({ status: 400 });
  });

  it('pays, follows, changes and cancels an order without an account', async () => {
    const basket = await bagWith(32, 33);
    const schemes = await ordering.getBillingSchemes(basket);
    // The order matters: `schemes[1]` below has to be scheme 12, the one the gift card number is
    // checked against.
    expect(ids(schemes)).toEqual([11, 12]);
    expect(await ordering.binValidation('6006111122220100', 12)).toBe(true);
    expect(await ordering.giftCardBalance(basket, '6006111122220100', '1234', schemes[1])).toMatchObject({
      success: true,
      balance: 100,
    });

    const order = await pay(basket);
    expect(order.status).toBe('In Progress');
    expect((await ordering.order(order.id!)).restaurant?.id).toBe(LINDEN_GROVE);
    expect(await ordering.deliveryStatus(order.id!)).toEqual([]);
    expect((await ordering.createBasketFromOrder(order)).products).toHaveLength(2);
    // The bag made this way is read back by its own id, which shows that it exists on the server
    // and not just in the answer.
    const aside = await ordering.createBasketFromOrder(order, null, true, true);
    expect((await ordering.getBasket(aside.id!)).products).toHaveLength(2);
    expect((await ordering.loyaltySchemes(null, aside)).membership).toBeNull();
    // A bag can be paid only once. This comes after the reorders, which start from the order and
    // not from the used bag.
    await expect(pay(basket)).rejects.toMatchObject({ error: { num: 209 } });

    const second = await bagWith(32);
    const { total } = await ordering.getBasket(second);
    // A wallet payment is sent flat, with the amount and the e-mail address beside the token,
    // whereas `pay` wraps its payment in `billingaccounts`.
    const wallet = {
      ...CARD,
      billingmethod: 'digitalwallet',
      token: 'pm_wallet_visa_1111',
      emailaddress: 'sam@example.com',
      amount: total,
    };
    expect((await ordering.submitBasket(second, wallet)).id).toBeTruthy();

    const table = await bagWith(32);
    await ordering.deliveryMode(table, 'dinein');
    await ordering.timeWanted(table, new TimeWanted({ ismanualfire: true }));
    const held = await ordering.order((await pay(table)).id!);
    expect(held.status).toBe('Pending Manual Fire');
    expect(await ordering.submitManulFire(held, 'dinein')).toMatchObject({ success: true, status: 'In Progress' });
    // The same held order is sent a second time. The refusal comes back as a result with `success:
    // false` and a text, not as a rejection, so callers must look at the flag.
    expect(await ordering.submitManulFire(held, 'dinein')).toMatchObject({ success: false, error: expect.any(String) });
  });

  it('takes an order for started or canceled when only the answer is lost, or a second try is refused', async () => {
    const [coming] = await ordering.recent(await signIn());
    const table = await bagWith(32);
    await ordering.deliveryMode(table, 'dinein');
    await ordering.timeWanted(table, new TimeWanted({ ismanualfire: true }));
    const held = await ordering.order((await pay(table)).id!);
    // The 504 is sent after the server has done its work, so the order has changed although the
    // client hears of a failure. The fault is set only once the order is held, so that none of the
    // setup can use up one of the two times.
    await sandbox.fault({ method: 'POST', path: '/api/olo/orders/**', status: 504, after: true, times: 2 });
    expect((await ordering.submitManulFire(held, 'dinein')).status).toBe('In Progress');
    expect((await ordering.cancelOrder(coming)).status).toBe('Canceled');
    // Canceling what is already canceled must give the same result as the first time, without a
    // rejection.
    expect((await ordering.cancelOrder(coming)).status).toBe('Canceled');
  });

  it('reads and changes what a signed-in guest saved', async () => {
    expect(await ordering.recent(null)).toEqual([]);
    // Without a user the two reads differ: past orders are an empty list, billing accounts reject
    // with 401.
    await expect(ordering.billingAccounts(null)).rejects.toMatchObject({ status: 401, error: { num: 101 } });
    const user = await signIn();

    const [coming, ...past] = await ordering.recent(user);
    expect(coming).toMatchObject({ status: 'Scheduled', iseditable: true, restaurant: { id: LINDEN_GROVE } });
    expect(past.length).toBeGreaterThan(5);
    expect((await ordering.modifyOrder(coming)).products.length).toBe(coming.products?.length);
    expect((await ordering.cancelOrder(coming)).status).toBe('Canceled');
    // The list was read before the cancellation, so this second read must show the new status and
    // not the earlier answer.
    expect((await ordering.recent(user))[0].status).toBe('Canceled');

    const [visa, mastercard, giftCard] = await ordering.billingAccounts(user);
    // Twenty digits are more than a JavaScript number can hold exactly, so the id has to stay text
    // all the way; as a number its last digits would be lost.
    expect(visa.accountid).toBe('12345678901234567890');
    await ordering.setDefaultBillingAccount(user, mastercard);
    await ordering.deleteBillingAccount(user, giftCard);
    const accounts = await ordering.billingAccounts(user);
    // Two entries remain because the gift card is deleted, and the default has moved to the
    // second, the mastercard.
    expect(accounts.map(({ isdefault }) => isdefault)).toEqual([false, true]);

    const addresses = await ordering.deliveryAddresses(user);
    await ordering.deleteDeliveryAddress(user, addresses[0]);
    expect(await ordering.deliveryAddresses(user)).toHaveLength(addresses.length - 1);

    expect((await ordering.favoriteLocations(user))[0]).toMatchObject({ id: LINDEN_GROVE, isOpen: true });
    expect((await ordering.addFavoriteLocation(user, HARBOR_STREET)).id).toBe(HARBOR_STREET);
    // Adding a favorite store replaces the one before: Linden Grove was in the list and is gone
    // now.
    expect(ids(await ordering.favoriteLocations(user))).toEqual([HARBOR_STREET]);
    await ordering.deleteFavoriteLocation(user, HARBOR_STREET);
    expect(await ordering.favoriteLocations(user)).toEqual([]);

    const favorites = await ordering.favoriteOrders(user);
    expect(favorites[0].restaurant?.id).toBe(LINDEN_GROVE);
    expect((await ordering.createBasketFromOrder(favorites[0], user)).products).toHaveLength(1);
    expect(await ordering.addFavoriteOrder(user, await bagWith(32), 'Supper')).toHaveLength(favorites.length + 1);
    await ordering.deleteFavoriteOrder(user, favorites[0] as { id: number });
    // Three favorites plus "Supper" minus the deleted one leaves three. Two of them share a name,
    // so only the id can tell which to delete.
    expect((await ordering.favoriteOrders(user)).map(({ name }) => name)).toEqual([
      'Game Night',
      'Game Night',
      'Supper',
    ]);
  });

  it('uses, buys and collects rewards', async () => {
    const user = await signIn();
    const punchh = TestBed.inject(PunchhApiService);
    const basket = await bagWith(32, 33);
    const rewards = await ordering.qualifyingRewards(user, LINDEN_GROVE);
    const twoDollars = rewards.find((reward) => reward.getReference() === '78')!;
    const [applied] = (await ordering.applyReward(basket, twoDollars)).appliedrewards!;
    expect(applied.getReference()).toBe('78');
    expect((await ordering.removeReward(basket, applied)).discount).toBe(0);
    expect((await ordering.loyaltySchemes(user, basket)).membership?.rewards?.length).toBe(rewards.length);
    expect((await punchh.getEstimatedPointsPunchh()).estimated_points).toBe(50);

    // A function, so that each check asks for the balance again. The path is 640, then 540 after
    // the fries for 100, then 660 after a receipt worth 120. The lemonade bought in between costs
    // no points, or the last sum would not come out.
    const points = async () => (await punchh.getPunchhBalance('0')).account_balance?.redeemable_points;
    expect(await points()).toBe(640);
    const [fries] = await punchh.getPunchhRedeemables();
    expect((await punchh.purchaseRedeemable(fries)).getBarcode()).toBeTruthy();
    expect(await points()).toBe(540);
    const [, lemonade] = await punchh.getPunchhUserOffers();
    expect(
      (await punchh.purchaseRedeemable(new PunchhRedeemable({ redeemable_id: lemonade.getId() }))).getBarcode(),
    ).toBeTruthy();
    expect((await punchh.submitBarcodePunchh({ bar_code: '1234567890120' })).points_earned).toBe(120);
    expect(await points()).toBe(660);
    expect((await punchh.getPunchhHistory()).length).toBeGreaterThan(4);
    // Here the body of the failure is a list with a single text, unlike the ordering failures,
    // which carry a `num`.
    await expect(punchh.purchaseRedeemable(new PunchhRedeemable({ redeemable_id: 1 }))).rejects.toMatchObject({
      error: [expect.any(String)],
    });
  });
});
