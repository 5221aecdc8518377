/** Finds the current flight of an aircraft, whoever flies it: from where, to where, and how much of the way is done. */
import { interpolatePosition } from '../flight/greatCircle.ts';
import { isCompetitivePreDeparture } from '../flight/restrictionsDuringMission.ts';
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import type { AiMissionRow } from '../records/autonomousMissions.ts';
import type { Position } from '../records/columnTypes.ts';
import type { ActiveMission } from '../records/mission.ts';
import type { ServerMs } from '../times.ts';
import { calcTransitProgress, getAircraftTransitInfo } from './aircraftMovedWithoutMission.ts';

export interface CurrentAircraftFlight {
  readonly by: 'player' | 'crew' | 'transit';
  readonly from: string;
  readonly to: string;
  /** The part of the way that is done, from 0 to 1. Null when it is unknown. */
  readonly progress: number | null;
}

type PlayersMission = Pick<
  ActiveMission,
  'selectedAircraftId' | 'departure' | 'arrival' | 'isCompetitive' | 'competitiveStartedAt'
>;
type CrewMission = Pick<AiMissionRow, 'aircraft_own_id' | 'from_icao' | 'to_icao' | 'elapsed_sec' | 'total_sec'>;
type MovingAircraft = Parameters<typeof getAircraftTransitInfo>[0] & Pick<OwnedAircraftRow, 'id' | 'parked_icao'>;

export interface OngoingMissions {
  /** The player's mission if it is under way, or else null. */
  readonly mission: PlayersMission | null;
  readonly crewMissions: readonly CrewMission[];
  readonly hubIcao: string | null;
}

/** Returns the aircraft's current flight. Returns null when the aircraft is parked, or when its destination isn't known. */
export const findCurrentAircraftFlight = (
  aircraft: MovingAircraft,
  { mission, crewMissions, hubIcao }: OngoingMissions,
  now: ServerMs,
): CurrentAircraftFlight | null => {
  const origin = aircraft.parked_icao || '?';
  const isPlayers = mission?.selectedAircraftId === aircraft.id && !isCompetitivePreDeparture(mission);
  if (mission && isPlayers && mission.arrival) {
    return { by: 'player', from: mission.departure || origin, to: mission.arrival, progress: null };
  }
  const flown = crewMissions.find(({ aircraft_own_id }) => aircraft_own_id === aircraft.id);
  if (flown) {
    const { from_icao, to_icao: to, elapsed_sec: elapsed, total_sec: total } = flown;
    const isKnown = Number.isFinite(elapsed) && total > 0;
    return {
      by: 'crew',
      from: from_icao || origin,
      to,
      progress: isKnown ? Math.min(1, Math.max(0, elapsed / total)) : null,
    };
  }
  const transit = getAircraftTransitInfo(aircraft, hubIcao);
  const to = transit?.toIcao || aircraft.transit_to_icao;
  if (!to) return null;
  return {
    by: 'transit',
    from: transit?.fromIcao || aircraft.transit_from_icao || origin,
    to,
    progress: transit && calcTransitProgress(transit, now),
  };
};

/**
 * Returns the aircraft's estimated position, or null when there is none. On the player's own flight, it is always the middle of
 * the way.
 */
export const getAircraftInterpolatedCoords = (
  { by, from, to, progress }: CurrentAircraftFlight,
  findPlace: (icao: string) => Position | null | undefined,
): Position | null => {
  const [start, end] = [findPlace(from), findPlace(to)];
  const reached = by === 'player' ? 0.5 : progress;
  return start && end && reached !== null ? interpolatePosition(start, end, reached) : null;
};
