/** Lets a mission depart if the aircraft really stands at the airport. From then on, the crew can't change any more. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { DepartedMission } from '../../bridge/v1/missions.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { radiusForAirportType } from '../../rules/flight/rulesByMissionPhase.ts';
import type { Airport } from '../../rules/records/airports.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import type { AuthorityPhase } from '../../rules/records/server/connection.ts';
import type { DepartureGroundSample } from '../diagnostics/simulatorState.ts';
import { errorText } from '../errorText.ts';
import { missionCrewHasFlightEvidence } from '../mirror/playerMissionCrew.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import { isGeneralCrewMission, readMissionCrewSnapshot, withSnapshot } from '../save/crewSnapshotInMission.ts';
import { readStoredMissionCrewState, storeMission } from '../save/storedMission.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { readMissionAircraft } from './missionAircraft.ts';
import { isSampleCurrent } from './recogniseAircraftForFuelCost.ts';

interface MissionDepartureHandlerServices
  extends Pick<SharedServices, 'save' | 'reference' | 'requestContext' | 'diagnostics' | 'clock'> {
  readonly missionCrewCoordinator: CrewChangeQueue;
  readonly ownsCanonicalSave: () => boolean;
  readonly authorityStatus: () => { readonly phase: AuthorityPhase };
  readonly hasProjectionFailure: () => boolean;
}

/** Returns the mission with its crew locked. Throws the code of the refusal when the crew can't be locked. */
const lockMissionCrewForDeparture = (
  mission: ActiveMission,
  phase: MissionPhase,
  progress: StoredMissionProgress | null,
): ActiveMission => {
  if (!isGeneralCrewMission(mission)) return mission;
  const crew = readMissionCrewSnapshot(mission);
  if (crew?.state !== 'CONFIRMED' || crew.aircraftLocalId !== mission.selectedAircraftId) throw new Error('CREW_NOT_CONFIRMED');
  if (crew.locked) return mission;
  if (phase !== 'IDLE' || missionCrewHasFlightEvidence(progress)) throw new Error('CREW_SNAPSHOT_RECOVERY_REQUIRED');
  return withSnapshot(mission, { ...crew, locked: true });
};

/** An aircraft on the ground counts as standing below this speed, in knots. */
const STANDS_BELOW_KT = 5;

export const isAircraftStandingAtAirport = (
  sample: DepartureGroundSample | null,
  airport: Pick<Airport, 'lat' | 'lon' | 'type'> | null,
  now: number,
): boolean => {
  if (!sample || !airport || !isSampleCurrent(sample, now)) return false;
  const { latitude, longitude, groundSpeed, onGround, isSlewActive } = sample;
  // If the speed or the position is NaN, the comparisons below are false, and the aircraft is refused.
  return (
    onGround === true &&
    !isSlewActive &&
    groundSpeed >= 0 &&
    groundSpeed < STANDS_BELOW_KT &&
    haversineNm(latitude, longitude, airport.lat, airport.lon) <= radiusForAirportType(airport.type)
  );
};

export const createMissionDepartureHandler = (
  services: MissionDepartureHandlerServices,
): PageCallHandlers['v1:mission-crew-departure'] => {
  const { save, reference, requestContext, diagnostics, clock } = services;

  const depart = (db: Database, offerToken: string, aircraftLocalId: number): DepartedMission => {
    const { mission, phase, progress } = readStoredMissionCrewState(db);
    const isIt = mission?.token === offerToken && mission.selectedAircraftId === aircraftLocalId;
    if (!isIt || !isGeneralCrewMission(mission)) throw new Error('MISSION_CHANGED');
    const hasDeparted = phase === 'AT_DEPARTURE' && readMissionCrewSnapshot(mission)?.locked === true;
    if (phase !== 'IDLE' && !hasDeparted) throw new Error('MISSION_PHASE_CHANGED');
    if (readMissionAircraft(db, aircraftLocalId).isLeased && !mission.leaseAcceptance) {
      throw new Error('LEASE_ACCEPTANCE_REQUIRED');
    }
    const airport = hasDeparted ? null : reference.airports.getByIcao(mission.departure);
    const { departureGroundSample: sample } = diagnostics.simulatorState;
    if (!hasDeparted && !isAircraftStandingAtAirport(sample, airport, clock.now()))
      throw new Error('DEPARTURE_GROUND_CHECK_REQUIRED');

    const departed = lockMissionCrewForDeparture(mission, phase, progress);
    storeMission(db, departed, 'AT_DEPARTURE', progress);
    return {
      missionJson: JSON.stringify(departed),
      phase: 'AT_DEPARTURE',
      progressJson: progress && JSON.stringify(progress),
    };
  };

  return async ({ offerToken, aircraftLocalId }) => {
    const context = requestContext.capture();
    return services.missionCrewCoordinator.run(() => {
      const isReady = services.ownsCanonicalSave() && services.authorityStatus().phase === 'READY';
      if (!requestContext.isCurrent(context) || !isReady) return localFailure('AUTHORITY_NOT_READY', true);
      if (services.hasProjectionFailure()) return localFailure('LOCAL_PROJECTION_PENDING', true);
      try {
        const db = save.getGameStateDb();
        const data = db.transaction(depart).immediate(db, offerToken, aircraftLocalId);
        return { ok: true, replayed: false, data };
      } catch (error) {
        return localFailure(errorText(error) || 'CREW_LOCAL_SAVE_FAILED', true);
      }
    });
  };
};
