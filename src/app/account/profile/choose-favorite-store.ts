/*
 * Loads the finder on demand, opens it as a dialog and hands back the guest's choice.
 */
import type { Restaurant } from '../../core/models/stores/restaurant';
import type { DialogOpener } from '../../ui/dialog/dialog-opener';
import { dialogScript } from '../../ui/dialog/dialog-script';

/** The store that the guest picks in the finder's dialog; null when they close it. */
export async function chooseFavoriteStore(dialogOpener: DialogOpener): Promise<Restaurant | null> {
  const script = await dialogScript(import('../../location/finder/custom-lightweight-location-finder-component'));
  // Without the script no dialog opens, and callers get the same null as after a closed one.
  if (!script) return null;
  const { data: store } = await dialogOpener.open<Restaurant | false>({
    component: script.CustomLightweightLocationFinderComponent,
    componentProps: { inModalView: true, showTabs: false },
    cssClass: 'fav-location',
    htmlAttributes: { 'aria-label': 'Add Favorite Location' },
  });
  // Turns false and undefined alike into null.
  return store || null;
}
