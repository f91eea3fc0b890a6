import { BaseModel } from '../base-model';
import { GeocodeResult } from './geocode-result';
import type { GeocoderAnswer } from './geocoder-answer';

/** A suggestion while the guest types a place. */
export class PlacePrediction extends BaseModel {
  address?: string;
  provider?: string;
  /** Google's key for asking the position. */
  place_id?: string;
  /** Absent when the place's position takes another request. */
  geocodeResponse?: GeocodeResult;

  constructor(suggestion?: (GeocoderAnswer & Partial<PlacePrediction>) | null) {
    super();
    if (!suggestion || suggestion instanceof PlacePrediction) {
      this.initialize(suggestion);
      return;
    }
    const geocodeResponse = suggestion.geometry ? new GeocodeResult(suggestion) : undefined;
    const address = geocodeResponse?.address ?? (suggestion.formattedAddress || suggestion.description);
    this.initialize({ ...suggestion, address, geocodeResponse });
  }
}
