/** Airports: the reference data, and what the save stores about them. */
import type { SqliteBoolean } from './columnTypes.ts';

export type AirportType = 'small_airport' | 'medium_airport' | 'large_airport';

export type Airport = {
  /** The code in the reference data. For some airports, the simulator has a different code. */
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

/** A runway with its two ends. A value is null where the source of the data has none. */
export type Runway = {
  readonly le_ident: string | null;
  readonly he_ident: string | null;
  readonly length_ft: number | null;
  readonly width_ft: number | null;
  readonly surface: string | null;
  readonly lighted: SqliteBoolean;
};

/** An airport with its runways, the longest first. */
export type AirportWithRunways = Airport & Readonly<{ runways: readonly Runway[] }>;

export type AirportNameAndPosition = Pick<Airport, 'icao' | 'name' | 'lat' | 'lon'>;

/** Table `hubs`. */
export type HubRow = {
  readonly icao: string;
  readonly office_level: number;
  readonly transfer_count: number;
  readonly created_at: string;
};

/** Table `airport_development`: what the company has invested in an airport. */
export type AirportInvestmentRow = {
  readonly icao: string;
  readonly grade: string;
  readonly total_invested: number;
  readonly last_invest_date: string;
};

/** Table `airport_missions`: the offers generated for an airport. */
export type AirportMissionsRow = {
  readonly icao: string;
  /**
   * A JSON object with the `missions` and their `generationContext`. In old saves, it is only a JSON list of `MissionCandidate`.
   */
  readonly mission_json: string;
  readonly generated_at: string;
};
