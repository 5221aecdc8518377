/** What the active mission means for the rest of the game: travel, hired crews, the start of a contract. */
import { msfsAirportCode } from '../airports/airportCode.ts';
import { isWornOut } from '../fleet/airframe.ts';
import type { Refusal } from '../missions/eligibility.ts';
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

type ContractObstacle = Refusal<'miss_err_not_at_departure' | 'miss_err_aircraft_nf' | 'miss_err_grounded' | 'miss_err_not_here'>;

/** What keeps a claimed contract from beginning at its departure, for a player who stands at that airport. */
export const findContractObstacle = (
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

/** Player and claimed aircraft stand where the contract begins. */
export const isCompetitiveDepartureReady = (
  mission: ActiveMission | null,
  currentAirport: string | null,
  fleet: readonly ClaimedAircraft[],
): boolean =>
  mission !== null &&
  mission.departure !== '' &&
  isCompetitivePreDeparture(mission) &&
  findContractObstacle(mission, currentAirport, fleet) === null;
