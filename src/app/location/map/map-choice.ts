import { Injector, type Type, inject } from '@angular/core';
import type { MapProvider } from '../../core/contracts/map-provider';
import type { DrawStoreMap } from '../../core/contracts/store-map';
import { settingsStore } from '../../core/settings/settings-store';

const vendors: Record<string, () => Promise<Type<MapProvider>>> = {
  radar: () => import('./custom-radar-service').then((file) => file.CustomRadarService),
  mapbox: () => import('./custom-map-box-service').then((file) => file.CustomMapBoxService),
};

/** The deployment's map provider; undefined leaves the choice to the platform core. */
export const chosenMapProvider = (name = '') => vendors[name];

/** Maps for dialogs, which know nothing of this folder; null where the vendor draws none. */
export function chosenStoreMap(): DrawStoreMap | null {
  if (!chosenMapProvider(settingsStore.mapProvider)) return null;
  const injector = inject(Injector);
  return async (container, store) => {
    const { MapProviderService } = await import('./map-provider-service');
    return injector.get(MapProviderService).drawStoreMap(container, store);
  };
}
