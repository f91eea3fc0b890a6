// Some stores take their orders on a page of their own.
import { leaveAddress } from '../models/stores/leave-address';
import type { Restaurant } from '../models/stores/restaurant';
import { settingsStore } from '../settings/settings-store';
import type { AppStateActions } from '../state/actions/app-state-actions';
import type { NativeShellService } from './native-shell-service';

/** The guest has chosen the store. Resolves when its page is asked for; null when the store takes its orders here. */
export function leaveToOrderAt(store: Restaurant, shell: NativeShellService): Promise<void> | null {
  const address = leaveAddress(store);
  if (!address) return null;
  return settingsStore.isMobileApp ? shell.launchBrowser(address) : Promise.resolve(window.location.assign(address));
}

/** The app's address names the store: its page takes that one's place, or Back would lead out again. False when we stay. */
export function leavePageOf(store: Restaurant | null | undefined): boolean {
  const address = leaveAddress(store);
  if (address) window.location.replace(address);
  return !!address;
}

/** The same for the selected store, which may have begun to order elsewhere since it was chosen. */
export function leavePageOfSelected(store: Restaurant | null | undefined, facade: AppStateActions): boolean {
  if (leaveAddress(store)) facade.clearSelectedLocation();
  return leavePageOf(store);
}
