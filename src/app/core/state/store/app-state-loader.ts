import { DestroyRef, Injectable, inject } from '@angular/core';
import { debounceTime, filter, fromEvent, merge, type Observable, Subscription } from 'rxjs';
import { ANEW } from '../../contracts/loyalty-provider';
import { settingsStore } from '../../settings/settings-store';
import type { AppStateActions } from '../actions/app-state-actions';
import { AppStateSelectors } from '../app-state-selectors';
import { StateDispatcher } from '../state-dispatcher';
import { hasLeft, STORAGE_KEY } from './storage-sync-meta-reducer';

type Refreshes = Pick<AppStateActions, 'getGlobalMenu' | 'getLocation' | 'refreshQuorvaUser' | 'refreshBasket'>;

const SETTLE = 500;
/** Seconds in the background after which guest and basket are read anew. */
const LONG_PAUSE = 300;

/** Reads guest and basket anew after the start and after a long pause, and follows what other tabs do. */
@Injectable({ providedIn: 'root' })
export class AppStateLoader {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly stateDispatcher = inject(StateDispatcher);
  private readonly subscriptions = new Subscription();

  private viewActive = settingsStore.isMobileApp || !document.hidden;
  private backgroundedAt: number | null = null;
  /** Another tab changed the basket while this one was hidden. */
  private basketMarkedForRefresh = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.subscriptions.unsubscribe());
  }

  /** For the start of the app, which doesn't wait for the requests: the restored state shows meanwhile. */
  async load(refreshes: Refreshes): Promise<null> {
    const { authentication, lastSessionOrder: last } = this.appStateSelectors.snapshot;
    const isMembers = authentication && last?.guest; // goes when they sign out
    if (!isMembers && last?.isLongOver()) this.stateDispatcher.dispatch('SET_LAST_SESSION_ORDER', null);
    // Who starts at a store's menu needs that one, and it is on its way while the page is fetched.
    const slug = /^\/location\/([\w-]+)\/menu\b/.exec(location.pathname)?.[1];
    if (slug) refreshes.getLocation(slug, false).catch(keepRestored);
    else if (settingsStore.globalMenuId) refreshes.getGlobalMenu().catch(keepRestored);
    setTimeout(() => {
      refreshes.refreshQuorvaUser(ANEW).catch(keepRestored); // the store and menu that were just read stay in the cache
      refreshes.refreshBasket().catch(keepRestored);
    }, 800);
    this.listenForStateChanges(refreshes);
    this.listenForStorageChanges();
    return null;
  }

  listenForStateChanges(refreshes: Refreshes): void {
    if (settingsStore.isMobileApp) {
      this.listen(fromEvent(document, 'pause'), () => {
        this.viewActive = false;
        this.backgroundedAt = nowInSeconds();
      });
      this.listen(fromEvent(document, 'resume'), () => this.resume(refreshes));
      return;
    }
    const ofWindow = ['blur', 'focusout', 'pagehide', 'focus', 'focusin', 'pageshow'].map((name) =>
      fromEvent(window, name),
    );
    this.listen(
      merge(fromEvent(document, 'visibilitychange'), ...ofWindow).pipe(debounceTime(SETTLE)),
      ({ type, target }) => {
        this.viewActive = !/blur|out|hide/.test(type) && (target as Document | null)?.hidden !== true;
        if (!this.viewActive || !this.basketMarkedForRefresh) return;
        this.basketMarkedForRefresh = false;
        refreshes.refreshBasket().catch(keepRestored);
      },
    );
  }

  /** The tab in use has the last word: only a hidden one takes over what another has written. A sign-out holds for all, at once. */
  listenForStorageChanges(): void {
    const written = fromEvent<StorageEvent>(window, 'storage').pipe(
      // other keys are written in the same moment, and must not stand for the state when the burst is over
      filter(({ key, oldValue, newValue }) => !!key?.includes(STORAGE_KEY) && !!oldValue && !!newValue),
    );
    const signedOut = written.pipe(filter(({ newValue }) => hasLeft(this.appStateSelectors.snapshot, newValue!)));
    const settled = written.pipe(
      debounceTime(SETTLE),
      filter(() => !this.viewActive),
    );
    // A page that the browser kept whole for "Back" was told nothing meanwhile, not even of a sign-out.
    const broughtBack = fromEvent<PageTransitionEvent>(window, 'pageshow').pipe(filter(({ persisted }) => persisted));
    this.listen(merge(signedOut, settled, broughtBack), ({ type }) => {
      const before = this.appStateSelectors.snapshot;
      this.stateDispatcher.dispatch('STORAGE_UPDATED', true);
      const now = this.appStateSelectors.snapshot;
      if (now.basket !== before.basket) this.basketMarkedForRefresh = true;
      if (now.guestsGone === before.guestsGone || (!now.authentication && type !== 'pageshow')) return;
      // Much of a page lets go only while nobody is signed in, and another guest may have followed in the same step. One that was
      // kept would also show the former guest until it is drawn anew.
      document.body.hidden = true;
      location.reload();
    });
  }

  private async resume(refreshes: Refreshes): Promise<void> {
    this.viewActive = true;
    const pause = nowInSeconds() - (this.backgroundedAt ?? 0);
    this.backgroundedAt = null;
    if (pause <= LONG_PAUSE) return;
    await refreshes.refreshQuorvaUser().catch(keepRestored);
    await refreshes.refreshBasket().catch(keepRestored);
  }

  private listen<T>(events: Observable<T>, handle: (event: T) => void): void {
    this.subscriptions.add(events.subscribe(handle));
  }
}

function nowInSeconds(): number {
  return Math.floor(Date.now() / 1000);
}

function keepRestored(): void {
  // reported where it failed; what was restored stays until the next refresh
}
