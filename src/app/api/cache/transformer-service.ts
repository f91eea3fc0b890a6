import type { HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { SourceFields } from '../../core/models/base-model';
import { Basket } from '../../core/models/basket/basket';
import { FavoriteOrder } from '../../core/models/orders/favorite-order';
import { Menu } from '../../core/models/menu/menu';
import { findProductByProperty } from '../../core/models/menu/menu-search';
import { Order } from '../../core/models/orders/order';
import type { Product } from '../../core/models/menu/product';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { OloOrderingService } from '../clients/olo-ordering-service';
import { QuorvaLocationService } from '../clients/quorva-location-service';

/** Each names the form of the body that it is asked for. */
export type Transformer = (body: never, request: HttpRequest<unknown>) => unknown;

/** The API's records, as far as they are read before they become models. */
type StoreBody = Partial<Restaurant> & { id: number };
type BasketBody = Partial<Basket> & { vendorid: number };
type OrderBody = Partial<Order> & { id: string; vendorid: number; status: string };

/** Milliseconds for which a store that has served a basket may serve once more without being asked for. */
const JUST_READ = 300_000;

/**
 * Builds the models that answers stand for. Baskets and orders come back with their store and its menu, which are read through
 * the same cache, so mostly they cost no request. In lists of orders the stores come without their menus.
 */
@Injectable({ providedIn: 'root' })
export class TransformerService {
  protected readonly oloOrderingService = inject(OloOrderingService);
  protected readonly quorvaLocationService = inject(QuorvaLocationService);
  protected readonly appStateSelectors = inject(AppStateSelectors);

  /** Lists that lack what couldn't be read just now. They aren't kept for the next call. */
  readonly incomplete = new WeakSet<object>();

  /** By id, the store of each basket as it was last read. */
  private readonly knownStores = new Map<number, { store: Restaurant; at: number }>();

  protected readonly robotsInDisguise: Record<string, Transformer> = {
    menu: (body: Partial<Menu>) => new Menu(body),
    restaurantByRef: (body: (StoreBody & { restaurants?: StoreBody[] }) | null) => {
      const store = body?.restaurants ? body.restaurants[0] : body;
      return isMissing(store) ? undefined : new Restaurant(store);
    },
    restaurants: (body: { restaurants?: StoreBody[]; favelocations?: StoreBody[] }) =>
      isMissing(body) ? undefined : this.storesToShow(body.restaurants ?? body.favelocations ?? []),
    restaurant: (body: StoreBody | [] | null) => (!body || Array.isArray(body) ? undefined : new Restaurant(body)),
    locationExtra: async (body: { data?: { restaurants?: StoreBody[] }[] } | null) => {
      const page = body?.data?.[0];
      if (!page?.restaurants?.length) return null;
      const stores = await Promise.all(page.restaurants.map(({ id }) => this.quorvaLocationService.location(id)));
      return { ...page, restaurants: stores.filter(Boolean) };
    },
    basket: (body: BasketBody) => this.basket(body),
    recent: (body: { orders: OrderBody[] }) => this.recentOrders(body.orders),
    order: async (body: OrderBody) => {
      try {
        return await this.order(body, await this.quorvaLocationService.location(body.vendorid));
      } catch {
        return new Order(body); // a guest can read their order even when its store can't be had
      }
    },
    favorite: async (body: { faves: (Partial<FavoriteOrder> & { vendorid: number })[] }) => {
      const { stores, failure } = await this.storesOf(body.faves);
      const favorites = body.faves.map((fave) => new FavoriteOrder({ ...fave, restaurant: stores.get(fave.vendorid) }));
      if (failure) this.incomplete.add(favorites);
      return favorites;
    },
  };

  /** The model built by the transformer that the answer names, or the answer's body when it names none. */
  async transform(answer: HttpResponse<unknown>, request: HttpRequest<unknown>): Promise<unknown> {
    const name = answer.headers.get('ui-transformer');
    return name ? this.robotsInDisguise[name](answer.body as never, request) : answer.body;
  }

  private storesToShow(stores: StoreBody[]): Restaurant[] {
    const hidden = settingsStore.hiddenLocationExtRefs ?? [];
    return stores
      .filter((store) => !store.hideFromSearch && !hidden.includes(store.extref!))
      .map((store) => new Restaurant(store));
  }

  /**
   * The server has made its change: a store that can't be read once more must not turn that into a failure. Nor does the guest
   * wait for a store that served a moment ago and has left the cache since; it is read for the next answer.
   */
  private storeOfBasket(id: number): Promise<Restaurant | undefined> {
    const known = this.knownStores.get(id);
    if (!known) return this.readStore(id);
    const read = this.readStore(id).catch(() => known.store);
    if (Date.now() - known.at > JUST_READ) return read;
    const notKept = new Promise<Restaurant>((resolve) => setTimeout(() => resolve(known.store))); // the cache answers sooner
    return Promise.race([read, notKept]);
  }

  private async readStore(id: number): Promise<Restaurant | undefined> {
    const store =
      (await this.quorvaLocationService.location(id)) ?? (await this.quorvaLocationService.location(id, false, true));
    if (store) this.knownStores.set(id, { store, at: Date.now() });
    return store;
  }

  private async basket(body: BasketBody): Promise<Basket> {
    const restaurant = await this.storeOfBasket(body.vendorid);
    const find = (property: keyof Product, value: unknown) => findProductByProperty(property, value, restaurant?.menu);
    const basket: SourceFields<Basket> = { ...body, restaurant };
    if (Array.isArray(body.quorva?.cross_sell)) {
      const offers = body.quorva.cross_sell.map((offer) => find('chainproductid', offer.chainproductid));
      basket.quorva = { ...body.quorva, cross_sell: offers.filter((product) => product?.category) };
    }
    basket.products = body.products?.map((line) => ({ ...line, categoryProduct: find('id', line.productId) }));
    return new Basket(basket);
  }

  private async recentOrders(bodies: OrderBody[]): Promise<Order[]> {
    const { stores, failure } = await this.storesOf(bodies);
    const orders: Order[] = [];
    for (const body of bodies) {
      const restaurant = stores.get(body.vendorid);
      if (!restaurant) continue; // the store has closed for good, or can't be read now
      orders.push(await this.order(body, restaurant).catch(() => new Order({ ...body, restaurant })));
    }
    if (failure && !orders.length) throw failure;
    if (failure) this.incomplete.add(orders);
    return orders;
  }

  /** By id, the stores of past orders. One that can't be read is asked for only once, and takes no other along. */
  private async storesOf(records: { vendorid: number }[]) {
    const stores = new Map<number, Restaurant | void>();
    let failure: unknown;
    for (const id of new Set(records.map(({ vendorid }) => vendorid))) {
      const reading = this.quorvaLocationService.locationAlone(id);
      stores.set(id, await reading.catch((reason: unknown) => void (failure = reason)));
    }
    return { stores, failure };
  }

  /** Deliveries that are still on their way come with where they are. */
  private async order(body: OrderBody, restaurant: Restaurant | undefined): Promise<Order> {
    if (!body.deliveryaddress || /complete/i.test(body.status)) return new Order({ ...body, restaurant });
    const user = this.appStateSelectors.snapshot.authentication;
    return new Order({ ...body, restaurant, deliveries: await this.oloOrderingService.deliveryStatus(body.id, user) });
  }
}

function isMissing(body: unknown): boolean {
  return !body || (Array.isArray(body) && !body.length);
}
