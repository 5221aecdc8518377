/** What the active mission means for the rest of the game: travel, hired crews, the start of a contract. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import type { ActiveMission, MissionPhase } from '../records/mission.ts';

type Mission = Pick<ActiveMission, 'isCompetitive' | 'competitiveStartedAt'> | null | undefined;

/** A claimed contract that the server hasn't started yet. */
export const isCompetitivePreDeparture = (mission: Mission): boolean =>
  mission?.isCompetitive === true && !mission.competitiveStartedAt;

export const isMissionFlightActive = (mission: Mission): boolean => Boolean(mission) && !isCompetitivePreDeparture(mission);

/** From the acceptance of a mission until its end the player can't travel by other means. */
export const isMissionTravelLocked = (mission: Mission, phase: MissionPhase): boolean =>
  phase !== 'COMPLETED' && isMissionFlightActive(mission);

/** Hired crews work while the player flies. */
export const shouldRunAiEmployeeRuntime = (mission: Mission, hasFlightData: boolean): boolean =>
  isMissionFlightActive(mission) && (mission?.isCompetitive === true || hasFlightData);

/** The gate spends grace time when it is asked: ask once a tick, and never before a contract has started. */
export const shouldAdvanceAiEmployeeProgress = (mission: Mission, gate: () => boolean): boolean =>
  !isCompetitivePreDeparture(mission) && gate();

type ClaimedAircraft = Pick<OwnedAircraftRow, 'id' | 'server_instance_id' | 'parked_icao' | 'ai_status' | 'remaining_life_hours'>;

/** Player and claimed aircraft stand where the contract begins. */
export const isCompetitiveDepartureReady = (
  mission: ActiveMission | null,
  currentAirport: string | null,
  fleet: readonly ClaimedAircraft[],
): boolean => {
  if (!mission?.departure || !isCompetitivePreDeparture(mission) || currentAirport !== mission.departure) return false;
  const aircraft = fleet.find(({ id }) => id === mission.selectedAircraftId);
  return (
    aircraft !== undefined &&
    aircraft.server_instance_id === mission.competitiveClaimedAircraftInstanceId &&
    aircraft.parked_icao === mission.departure &&
    aircraft.ai_status !== 'GROUNDED' &&
    (aircraft.remaining_life_hours ?? 1) > 0
  );
};
