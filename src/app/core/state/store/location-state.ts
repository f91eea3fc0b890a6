/** What the list of stores asks of the map, and the other way round. */
export interface LocationState {
  /** The map should fly to the next store that is selected. */
  requestFlyToLocation?: boolean;
  /** Id of the store that the list should scroll to. */
  scrollLocationToView?: number | string | null;
}
