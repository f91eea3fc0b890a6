import type { ModalController } from '@ionic/angular/modal-controller';
import type { Restaurant } from '../../core/models/restaurant';

let isOpen = false;

/** The store that the guest picks in the finder's dialog; null when they close it, and for a second press while it opens. */
export async function chooseFavoriteStore(modalController: ModalController): Promise<Restaurant | null> {
  if (isOpen) return null;
  isOpen = true;
  try {
    return await pick(modalController);
  } finally {
    isOpen = false;
  }
}

async function pick(modalController: ModalController): Promise<Restaurant | null> {
  const { CustomLightweightLocationFinderComponent } =
    await import('../../location/finder/custom-lightweight-location-finder-component');
  const finder = await modalController.create({
    component: CustomLightweightLocationFinderComponent,
    componentProps: { inModalView: true, showTabs: false },
    cssClass: 'fav-location',
    htmlAttributes: { 'aria-label': 'Add Favorite Location' },
  });
  await finder.present();
  return (await finder.onWillDismiss<Restaurant | false>()).data || null;
}
