/** Finds aircraft that move between airports without a mission, and how much of the way is done. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import { parseServerTimeMs, type ServerMs } from '../times.ts';

export type TransitInfo = {
  readonly fromIcao: string | null;
  /** Empty when the destination is unknown. */
  readonly toIcao: string;
  readonly etaIso: string;
  readonly startedAt: string | null;
  /** Where the aircraft started. Absent for deliveries. */
  readonly fromLat?: number | null;
  readonly fromLon?: number | null;
};

type Movement = Pick<
  OwnedAircraftRow,
  | 'status'
  | 'dealer_icao'
  | 'ferry_eta'
  | 'transit_eta'
  | 'transit_started_at'
  | 'transit_from_icao'
  | 'transit_to_icao'
  | 'transit_from_lat'
  | 'transit_from_lon'
>;

/** Returns the aircraft's route and times while it is moved between airports without a mission, and null otherwise. */
export const getAircraftTransitInfo = (aircraft: Movement, hubIcao: string | null): TransitInfo | null => {
  if (aircraft.transit_eta) {
    return {
      fromIcao: aircraft.transit_from_icao,
      toIcao: aircraft.transit_to_icao || hubIcao || '',
      etaIso: aircraft.transit_eta,
      startedAt: aircraft.transit_started_at,
      fromLat: aircraft.transit_from_lat,
      fromLon: aircraft.transit_from_lon,
    };
  }
  if (aircraft.ferry_eta && (aircraft.status === 'DELIVERY' || aircraft.status === 'FERRY')) {
    return {
      fromIcao: aircraft.dealer_icao,
      toIcao: hubIcao ?? '',
      etaIso: aircraft.ferry_eta,
      startedAt: aircraft.transit_started_at,
    };
  }
  return null;
};

export const getAllTransitingAircraft = <Aircraft extends Movement>(
  fleet: readonly Aircraft[],
  hubIcao: string | null,
): (Aircraft & TransitInfo)[] =>
  fleet.flatMap((aircraft) => {
    const transit = getAircraftTransitInfo(aircraft, hubIcao);
    return transit ? [{ ...aircraft, ...transit }] : [];
  });

/** Returns the part of the way that is done, from 0 to 1, or null when a time is missing or unreadable. */
export const calcTransitProgress = ({ startedAt, etaIso }: TransitInfo, now: ServerMs): number | null => {
  if (!startedAt) return null;
  const start = parseServerTimeMs(startedAt);
  const eta = parseServerTimeMs(etaIso);
  if (![start, eta, now].every(Number.isFinite)) return null;
  return eta <= start ? 1 : Math.min(1, Math.max(0, (now - start) / (eta - start)));
};
