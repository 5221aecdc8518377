/** Aircraft that move between airports without a mission: from where, to where, how far along. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import { parseServerTimeMs, type ServerMs } from '../times.ts';

export type TransitInfo = {
  readonly fromIcao: string | null;
  /** Empty when nobody knows. */
  readonly toIcao: string;
  readonly etaIso: string;
  readonly startedAt: string | null;
  /** Not for deliveries. */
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

/** Null when it isn't moving. */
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

/** 0 to 1, or null when it can't be told. */
export const calcTransitProgress = ({ startedAt, etaIso }: TransitInfo, now: ServerMs): number | null => {
  if (!startedAt) return null;
  const start = parseServerTimeMs(startedAt);
  const eta = parseServerTimeMs(etaIso);
  if (![start, eta, now].every(Number.isFinite)) return null;
  return eta <= start ? 1 : Math.min(1, Math.max(0, (now - start) / (eta - start)));
};
