/** The catalogue of aircraft types. */
import type { Database } from 'better-sqlite3';
import type { CatalogueAircraft } from '../rules/records/aircraft.ts';

/** A field that is absent, null or empty sets no condition. */
export interface AircraftFilter {
  readonly category?: string | null;
  readonly grade?: string | null;
  readonly is_starter?: boolean | null;
}

export interface AircraftQueries {
  /** Sorted by category, then by price. */
  getAll(filter?: AircraftFilter | null): CatalogueAircraft[];
  getById(aircraftId: string): CatalogueAircraft | null;
}

export const createAircraftQueries = (db: Database): AircraftQueries => {
  const filtered = db.prepare<[Record<'category' | 'grade' | 'isStarter', string | number | null>], CatalogueAircraft>(`
    SELECT * FROM aircraft
    WHERE (@category IS NULL OR category = @category)
      AND (@grade IS NULL OR grade = @grade)
      AND (@isStarter IS NULL OR is_starter = @isStarter)
    ORDER BY category, price_new`);
  const byId = db.prepare<[string], CatalogueAircraft>('SELECT * FROM aircraft WHERE aircraft_id = ?');
  return {
    getAll: (filter) =>
      filtered.all({
        category: filter?.category || null,
        grade: filter?.grade || null,
        isStarter: filter?.is_starter == null ? null : Number(filter.is_starter),
      }),
    getById: (aircraftId) => byId.get(aircraftId) ?? null,
  };
};
