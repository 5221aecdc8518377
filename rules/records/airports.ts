/** Airports: the reference data, and what the company keeps about them. */
import type { Flag } from './columns.ts';

export type AirportType = 'small_airport' | 'medium_airport' | 'large_airport';

export type Airport = {
  /** As stored; the simulator knows some airports by another code. */
  readonly icao: string;
  readonly name: string;
  readonly type: AirportType;
  readonly lat: number;
  readonly lon: number;
  readonly municipality: string;
  readonly iso_country: string;
  /** Such as "US-AK". */
  readonly iso_region: string;
  readonly continent: string;
  readonly elevation_ft: number | null;
};

/** One strip with its two ends; null where the source has no value. */
export type Runway = {
  readonly le_ident: string | null;
  readonly he_ident: string | null;
  readonly length_ft: number | null;
  readonly width_ft: number | null;
  readonly surface: string | null;
  readonly lighted: Flag;
};

/** Longest runway first. */
export type AirportWithRunways = Airport & Readonly<{ runways: readonly Runway[] }>;

export type AirportPlace = Pick<Airport, 'icao' | 'name' | 'lat' | 'lon'>;

/** Table `hubs`. */
export type HubRow = {
  readonly icao: string;
  readonly office_level: number;
  readonly transfer_count: number;
  readonly created_at: string;
};

/** Table `airport_development`. */
export type AirportDevelopmentRow = {
  readonly icao: string;
  readonly grade: string;
  readonly total_invested: number;
  readonly last_invest_date: string;
};

/** Table `airport_missions`: the offers generated for an airport. */
export type AirportMissionsRow = {
  readonly icao: string;
  /** A list of `MissionCandidate`, or a record of it and its `MissionGenerationContext`. */
  readonly mission_json: string;
  readonly generated_at: string;
};
