import type { MapPoint } from '../../core/contracts/map-provider';

const EARTH_RADIUS = 3958.8; // miles
const WORLD_WIDTH = 512; // pixels, at zoom 0
export const radians = (degrees: number) => (degrees * Math.PI) / 180;
const degrees = (angle: number) => (angle * 180) / Math.PI;

/** Miles as the crow flies. */
export function milesBetween(from: MapPoint, to: MapPoint): number {
  const height = Math.sin(radians(to.lat - from.lat) / 2) ** 2;
  const width = Math.sin(radians(to.lng - from.lng) / 2) ** 2;
  const chord = height + Math.cos(radians(from.lat)) * Math.cos(radians(to.lat)) * width;
  return 2 * EARTH_RADIUS * Math.asin(Math.min(1, Math.sqrt(chord)));
}

/** The zoom at which a map of so many pixels shows all the places around its centre. */
export function zoomToShow(places: MapPoint[], center: MapPoint, width: number, height: number): number {
  const spans = places.flatMap(({ lat, lng }) => [
    Math.abs(lng - center.lng) / width,
    Math.abs(lat - center.lat) / Math.cos(radians(center.lat)) / height,
  ]);
  return Math.log2(180 / WORLD_WIDTH / Math.max(...spans));
}

/** A polygon of 50 corners, all of them `miles` away from the centre. */
export function circleAround(center: MapPoint, miles: number): GeoJSON.Polygon {
  const distance = miles / EARTH_RADIUS;
  const latitude = radians(center.lat);
  const ring = Array.from({ length: 51 }, (_, corner) => {
    const bearing = (-2 * Math.PI * corner) / 50;
    const lat = Math.asin(
      Math.sin(latitude) * Math.cos(distance) + Math.cos(latitude) * Math.sin(distance) * Math.cos(bearing),
    );
    const turn = Math.atan2(
      Math.sin(bearing) * Math.sin(distance) * Math.cos(latitude),
      Math.cos(distance) - Math.sin(latitude) * Math.sin(lat),
    );
    return [center.lng + degrees(turn), degrees(lat)];
  });
  return { type: 'Polygon', coordinates: [ring] };
}
