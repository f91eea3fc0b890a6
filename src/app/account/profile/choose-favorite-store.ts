import type { Restaurant } from '../../core/models/restaurant';
import type { DialogOpener } from '../../ui/dialog/dialog-opener';

/** The store that the guest picks in the finder's dialog; null when they close it. */
export async function chooseFavoriteStore(dialogOpener: DialogOpener): Promise<Restaurant | null> {
  const { CustomLightweightLocationFinderComponent } =
    await import('../../location/finder/custom-lightweight-location-finder-component');
  const { data: store } = await dialogOpener.open<Restaurant | false>({
    component: CustomLightweightLocationFinderComponent,
    componentProps: { inModalView: true, showTabs: false },
    cssClass: 'fav-location',
    htmlAttributes: { 'aria-label': 'Add Favorite Location' },
  });
  return store || null;
}
