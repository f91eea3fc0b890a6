/*
 * Keeps option groups in memory by product number, so that opening a product again needs no new
 * request. `load` looks for a stored entry first, then for a running request, and fetches only
 * when it finds neither. Stored groups and running requests sit in two maps, which a new store,
 * menu or delivery mode empties together.
 */
import { DestroyRef, Injectable, inject } from '@angular/core';
import { distinctUntilChanged, filter, map, merge, type Observable } from 'rxjs';
import type { OptionGroup } from '../../core/models/menu/option-group';
import { AppStateSelectors } from '../../core/state/app-state-selectors';

/** The option groups of products that the guest is likely to open next. `load` does all steps at once. */
@Injectable({ providedIn: 'root' })
export class ModifierCacheService {
  private readonly ttlMs = 300_000;
  private readonly cache = new Map<number, { modifiers: OptionGroup[]; ts: number }>();
  private readonly inFlight = new Map<number, Promise<OptionGroup[]>>();

  constructor() {
    const { selectedLocation, selectedMenu, basket } = inject(AppStateSelectors);
    // Empty values are dropped before the comparison, so a store that goes from 1 to null and back
    // to 1 clears nothing.
    const changes = [
      selectedLocation.pipe(map((store) => store?.id)),
      selectedMenu.pipe(map((menu) => menu?.id)),
      basket.pipe(map((bag) => bag?.deliverymode)), // delivered options have prices of their own
    ].map((stream: Observable<unknown>) => stream.pipe(filter(Boolean), distinctUntilChanged()));
    const subscription = merge(...changes).subscribe(() => this.clear());
    inject(DestroyRef).onDestroy(() => subscription.unsubscribe());
  }

  set(productId: number | null | undefined, modifiers: OptionGroup[] | null | undefined): void {
    if (productId == null || !Array.isArray(modifiers)) return;
    this.cache.set(productId, { modifiers, ts: Date.now() });
  }

  /**
   * An entry goes stale by age alone and is removed when next asked for. The caller gets the
   * stored array itself, so changing it changes the cache.
   */
  get(productId: number | null | undefined): OptionGroup[] | null {
    const entry = this.cache.get(productId!);
    if (!entry) return null;
    if (Date.now() - entry.ts <= this.ttlMs) return entry.modifiers;
    this.cache.delete(productId!);
    return null;
  }

  track(productId: number | null | undefined, fetch: Promise<OptionGroup[]> | null | undefined): void {
    if (productId == null || !fetch) return;
    this.inFlight.set(productId, fetch);
    const forget = () => {
      // After a clear, a newer request may hold this place; an older one that ends late must not
      // remove it.
      if (this.inFlight.get(productId) === fetch) this.inFlight.delete(productId);
    };
    // Handling both outcomes keeps this side chain from rejecting; whoever holds `fetch` still
    // sees its failure.
    fetch.then(forget, forget);
  }

  pending(productId: number | null | undefined): Promise<OptionGroup[]> | null {
    return this.inFlight.get(productId!) ?? null;
  }

  /** The groups as kept, on their way, or fetched now. Not kept once another mode or store, with its prices, has emptied the cache. */
  load(productId: number, fetch: () => Promise<OptionGroup[]>): Promise<OptionGroup[]> {
    const kept = this.get(productId);
    if (kept) return Promise.resolve(kept);
    const pending = this.pending(productId);
    if (pending) return pending;
    const request = fetch().then((groups) => {
      // Runs before `forget`, which `track` attaches later, so the request is still listed here
      // unless it was cleared or replaced.
      if (this.pending(productId) === request) this.set(productId, groups);
      return groups;
    });
    this.track(productId, request);
    return request;
  }

  clear(): void {
    this.cache.clear();
    this.inFlight.clear();
  }
}
