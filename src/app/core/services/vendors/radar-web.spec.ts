/*
 * Takes one trip from start through arrival to completion against a running sandbox, with a faked
 * position that the test moves.
 */
import { RunningSandbox } from '../../../../testing/running-sandbox';
import { RadarWeb } from './radar-web';

describe('RadarWeb', () => {
  let sandbox: RunningSandbox;
  beforeAll(async () => void (sandbox = await RunningSandbox.start()));
  afterAll(() => sandbox.stop());

  it('follows a guest to the store, past a reload, and asks for no position after the trip', async () => {
    await sandbox.reset();
    let latitude = 40.2;
    let looks = 0;
    const getCurrentPosition = (found: (position: object) => void) => {
      looks++;
      found({ coords: { latitude, longitude: -82.935, accuracy: 9 } });
    };
    Object.defineProperty(navigator, 'geolocation', { configurable: true, value: { getCurrentPosition } });
    // Each look uses a new RadarWeb, as after a reload, so the trip has to come from storage and
    // not from the instance.
    const look = async () => ((await new RadarWeb().trackOnce()).events ?? []).map(({ type }) => type);

    const tripOptions = {
      externalId: 'order/7',
      destinationGeofenceTag: 'store',
      destinationGeofenceExternalId: '101',
    };
    await new RadarWeb().startTrip({ options: { tripOptions } });
    expect(await look()).toEqual(['user.updated_trip']);
    latitude = 40.061;
    const arrival = new Set(await look()); // several demo stores stand at this address, each with its geofence
    // The set removes repeats, since each geofence at the address may report the same event types.
    expect([...arrival]).toEqual(['user.entered_geofence', 'user.arrived_at_trip_destination']);
    await new RadarWeb().updateTrip({ options: { externalId: 'order/7', metadata: { clicked_im_here: true } } });
    await new RadarWeb().completeTrip();
    // The look is awaited before the counter is read: no events, and still 2 position requests, so
    // the third look asked for none.
    expect([await look(), looks]).toEqual([[], 2]);
  });
});
