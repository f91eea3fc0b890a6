/*
 * Offers two keys of `locationState` as streams, made after `super` has returned and the inherited
 * store is there.
 */
import { Injectable } from '@angular/core';
import { SliceSelectors } from './slice-selectors';

@Injectable({ providedIn: 'root' })
export class LocationStateSelectors extends SliceSelectors<'locationState'> {
  readonly requestFlyToLocation = this.select('requestFlyToLocation');
  readonly scrollLocationToView = this.select('scrollLocationToView');

  constructor() {
    super('locationState');
  }
}
