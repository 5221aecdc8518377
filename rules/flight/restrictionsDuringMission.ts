/** Tells what the active mission means for the rest of the game: for travel, hired crews and the start of a contract. */
import { msfsAirportCode } from '../airports/airportCodesInSaveAndSimulator.ts';
import { isWornOut } from '../fleet/aircraftLifetimeAndSellPrice.ts';
import type { TextKeyWithValues } from '../missions/aircraftAndCrewEligibility.ts';
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import type { ActiveMission, MissionPhase } from '../records/mission.ts';

type Mission = Pick<ActiveMission, 'isCompetitive' | 'competitiveStartedAt'> | null | undefined;

/** Whether the mission is a claimed contract that the server hasn't started yet. */
export const isCompetitivePreDeparture = (mission: Mission): boolean =>
  mission?.isCompetitive === true && !mission.competitiveStartedAt;

export const isMissionFlightActive = (mission: Mission): boolean => Boolean(mission) && !isCompetitivePreDeparture(mission);

/**
 * Whether the mission keeps the player from travelling to other airports on the map. This holds from the acceptance of an
 * ordinary mission, or from the start of a contract, until the end of the mission.
 */
export const isMissionTravelLocked = (mission: Mission, phase: MissionPhase): boolean =>
  phase !== 'COMPLETED' && isMissionFlightActive(mission);

/**
 * Whether hired crews can work: only while the player has a mission. During an ordinary mission, the simulator must also send
 * data.
 */
export const shouldRunAiEmployeeRuntime = (mission: Mission, hasFlightData: boolean): boolean =>
  isMissionFlightActive(mission) && (mission?.isCompetitive === true || hasFlightData);

/**
 * Whether the hired crews' missions advance at this tick. To be called only once a tick: while the player isn't flying, `gate`
 * lets the crews go on for a limited time, and each call uses up a part of that time.
 */
export const shouldAdvanceAiEmployeeProgress = (mission: Mission, gate: () => boolean): boolean =>
  !isCompetitivePreDeparture(mission) && gate();

type ClaimedAircraft = Pick<OwnedAircraftRow, 'id' | 'server_instance_id' | 'parked_icao' | 'ai_status' | 'remaining_life_hours'>;

type ContractObstacle = TextKeyWithValues<
  'miss_err_not_at_departure' | 'miss_err_aircraft_nf' | 'miss_err_grounded' | 'miss_err_not_here'
>;

/** Returns what keeps a claimed contract from starting, or null. `airport` is where the player is. */
export const findContractStartObstacle = (
  mission: ActiveMission,
  airport: string | null,
  fleet: readonly ClaimedAircraft[],
): ContractObstacle | null => {
  const { departure, selectedAircraftId, competitiveClaimedAircraftInstanceId } = mission;
  if (airport !== departure) return { textKey: 'miss_err_not_at_departure', values: { icao: msfsAirportCode(departure) } };
  const aircraft = fleet.find(({ id }) => id === selectedAircraftId);
  if (!aircraft || aircraft.server_instance_id !== competitiveClaimedAircraftInstanceId) {
    return { textKey: 'miss_err_aircraft_nf' };
  }
  const { parked_icao, ai_status } = aircraft;
  if (ai_status === 'GROUNDED' || isWornOut(aircraft)) return { textKey: 'miss_err_grounded' };
  if (parked_icao === departure) return null;
  return { textKey: 'miss_err_not_here', values: { icao: msfsAirportCode(parked_icao || '—') } };
};

/** Whether the player and the aircraft for the contract are at the departure airport, so that the contract can start. */
export const isCompetitiveDepartureReady = (
  mission: ActiveMission | null,
  currentAirport: string | null,
  fleet: readonly ClaimedAircraft[],
): boolean =>
  mission !== null &&
  mission.departure !== '' &&
  isCompetitivePreDeparture(mission) &&
  findContractStartObstacle(mission, currentAirport, fleet) === null;
