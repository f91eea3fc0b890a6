/*
 * Keeps a trip from its start through status changes and reports, for each position sent in, which
 * stores the guest has come near. The trip is stored in world.trips under the external id of the
 * request, so it must be started before updates or positions can refer to it. Arrival is
 * remembered on the trip, which makes it a single event.
 */
import type { FastifyInstance } from 'fastify';
import { refusal } from '../refusal.ts';
import { body, params, text } from '../request.ts';
import { miles } from '../rules/places.ts';
import { STORES } from '../seed/stores.ts';
import type { World } from '../world.ts';

/** Miles around a store within which a guest has arrived. */
const GEOFENCE = 0.1;

/** Follows dine-in guests on their way to a store. */
export function tripRoutes(api: FastifyInstance, world: World): void {
  api.post('/radar/v1/trips', (request) => {
    const { externalId, userId, destinationGeofenceExternalId: place } = body(request);
    const store = STORES.find(({ id, extref }) => [extref, String(id)].includes(text(place)));
    if (!store || !text(externalId) || !text(userId)) throw refusal(900);
    const trip = { externalId: text(externalId), userId: text(userId), status: 'started', store, hasArrived: false };
    // Starting again under the same id replaces the earlier trip, and its arrival can then be
    // reported anew.
    world.trips.set(trip.externalId, trip);
    return { meta: { code: 200 }, trip: { externalId: trip.externalId, status: trip.status } };
  });

  api.patch('/radar/v1/trips/:id/update', (request) => {
    const trip = world.trips.get(params(request)['id']);
    if (!trip) throw refusal(900);
    // An empty status leaves the present one as it is.
    trip.status = text(body(request)['status']) || trip.status;
    return { meta: { code: 200 }, trip: { externalId: trip.externalId, status: trip.status } };
  });

  api.post('/radar/v1/track', (request) => {
    const { latitude, longitude, userId, installId, tripOptions } = body(request);
    if (!text(installId)) throw refusal(900);
    const trip = world.trips.get(text((tripOptions as { externalId?: unknown } | undefined)?.externalId));
    // Also catches an unknown trip, whose userId is undefined and so differs from any text.
    // Positions for a trip that is over get an empty answer, not an error.
    if (trip?.userId !== text(userId) || trip.status === 'completed' || trip.status === 'canceled')
      return { meta: { code: 200 }, events: [] };
    const position = { latitude: Number(latitude), longitude: Number(longitude) };
    // Must be worked out before hasArrived is set on the next line, or it would never be true.
    const arrives = !trip.hasArrived && miles(position, trip.store) <= GEOFENCE;
    trip.hasArrived ||= arrives;
    // The destination counts as entered only at the moment of arrival, other stores each time the
    // guest is near. Two positions 0.05 miles from the destination give an entry and an arrival
    // first, then just an updated trip.
    const entered = STORES.filter((store) =>
      store.id === trip.store.id ? arrives : miles(position, store) <= GEOFENCE,
    );
    const events = [
      ...entered.map(({ id, extref }) => ({
        type: 'user.entered_geofence',
        geofence: { externalId: extref || String(id) },
      })),
      { type: arrives ? 'user.arrived_at_trip_destination' : 'user.updated_trip' },
    ];
    return { meta: { code: 200 }, events };
  });
}
