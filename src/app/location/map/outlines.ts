import type { GeoJSONSource, Map, StyleSpecification } from 'maplibre-gl';
import { feature } from 'topojson-client';
import type { GeometryCollection, Topology } from 'topojson-specification';

const CANADA = '124';
const NO_LINES: GeoJSON.MultiLineString = { type: 'MultiLineString', coordinates: [] };

async function fetchShapes(file: string, name: string): Promise<GeoJSON.Feature[]> {
  const answer = await fetch(`assets/map/${file}.json`);
  if (!answer.ok) throw new Error(`No outlines for the map: ${answer.status}`);
  const topology: Topology<Record<string, GeometryCollection>> = await answer.json();
  return feature(topology, topology.objects[name]).features;
}

const createStyle = (land: GeoJSON.FeatureCollection): StyleSpecification => ({
  version: 8,
  sources: {
    land: { type: 'geojson', data: land },
    grid: { type: 'geojson', data: NO_LINES },
  },
  layers: [
    { id: 'water', type: 'background', paint: { 'background-color': '#cfe4ea' } },
    { id: 'land', type: 'fill', source: 'land', paint: { 'fill-color': '#f1ebe4' } },
    { id: 'grid', type: 'line', source: 'grid', paint: { 'line-color': '#ffffff', 'line-width': 3 } },
    { id: 'borders', type: 'line', source: 'land', paint: { 'line-color': '#c9b8aa', 'line-width': 1.5 } },
  ],
});

/** Lines of latitude and longitude, about 130 pixels apart, give the eye a hold where no border is near. */
function gridLines(map: Map): GeoJSON.MultiLineString {
  const step = 360 / 2 ** (Math.round(map.getZoom()) + 2);
  const bounds = map.getBounds();
  const [west, east] = [bounds.getWest(), bounds.getEast()];
  const [south, north] = [bounds.getSouth(), bounds.getNorth()];
  const [width, height] = [east - west, north - south]; // as much again on each side, for the next drag
  const coordinates: GeoJSON.Position[][] = [];
  for (let x = Math.ceil((west - width) / step) * step; x < east + width; x += step) {
    coordinates.push([
      [x, Math.max(south - height, -85)],
      [x, Math.min(north + height, 85)],
    ]);
  }
  for (let y = Math.ceil((south - height) / step) * step; y < north + height; y += step) {
    coordinates.push([
      [west - width, y],
      [east + width, y],
    ]);
  }
  return { type: 'MultiLineString', coordinates };
}

/** For a map that shows the outlines, now or once they have come. */
export function keepGridDrawn(map: Map): void {
  const drawGrid = () => map.getSource<GeoJSONSource>('grid')?.setData(gridLines(map));
  map.on('style.load', drawGrid);
  map.on('moveend', drawGrid);
}

/** States and Canada without streets: a ground that needs neither a key nor a server for its pictures. */
export async function loadOutlines(): Promise<StyleSpecification> {
  const [states, countries] = await Promise.all([
    fetchShapes('states-10m', 'states'),
    fetchShapes('countries-110m', 'countries'),
  ]);
  const features = [...countries.filter(({ id }) => id === CANADA), ...states];
  return createStyle({ type: 'FeatureCollection', features });
}
