/** Where the guest's device is, as browsers and phones tell it. */
export interface DevicePosition {
  coords: { latitude: number; longitude: number };
}

/** Positions up to 3.6 seconds old will do: a guest who presses twice doesn't wait twice. */
const PRECISE: PositionOptions = { timeout: 10_000, enableHighAccuracy: true, maximumAge: 3600 };

const FAILURES: Record<number, string> = {
  1: 'Error.to_find_nearest_location', // refused
  2: 'Error.location_info_unavailable',
  3: 'Error.location_request_timed_out',
};

export const browserHasPosition = (): boolean => 'geolocation' in navigator;

/** Asks the guest for leave when they haven't given it. Rejects with a failure that has a `code`. */
export function browserPosition(options = PRECISE): Promise<DevicePosition> {
  return new Promise((resolve, reject) => navigator.geolocation.getCurrentPosition(resolve, reject, options));
}

export async function phonePosition(options: PositionOptions): Promise<DevicePosition> {
  const { Geolocation } = await import('@capacitor/geolocation');
  return Geolocation.getCurrentPosition(options);
}

/** Key of the text that tells the guest why there is no position. */
export function positionFailureKey(code: unknown): string {
  return FAILURES[Number(code)] ?? 'Error.unknown_error';
}
