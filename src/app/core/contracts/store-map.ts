import { InjectionToken } from '@angular/core';
import type { Restaurant } from '../models/stores/restaurant';

/**
 * Draws a small still map of one store, with its marker a little above the middle, into the element, and answers the
 * function that takes it away again. The library of the deployment's map vendor is loaded with the first map.
 */
export type DrawStoreMap = (container: HTMLElement, store: Restaurant) => Promise<() => void>;

export const QuorvaStoreMap = new InjectionToken<DrawStoreMap | null>('QuorvaStoreMap');
