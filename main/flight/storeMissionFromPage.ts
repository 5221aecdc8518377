/** Stores the active mission. The page sends it whenever something about the mission changes. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { ServerSettlement, StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { activeMissionShape, missionProgressShape } from '../../rules/records/missionShapes.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';
import type { DepartureGroundSample } from '../diagnostics/simulatorState.ts';
import { numberOrTextAsText } from '../readUntypedValues.ts';
import { isCurrentCheckRide, withoutCheckRideAircraft } from '../save/checkRides.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import { isGeneralCrewMission } from '../save/crewSnapshotInMission.ts';
import { readStoredMissionCrewState, type StoredMission, storeMission } from '../save/storedMission.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { mergeFlightSafetyProgress } from './mergeFlightProgressFromPage.ts';
import { mergeMissionCrewForSave } from './mergeMissionFromPage.ts';
import { readMissionAircraft } from './missionAircraft.ts';
import { type CatalogueAircraftFinder, recognizeTakeoffFuelAircraft } from './recogniseAircraftForFuelCost.ts';
import { confirmNewStoredMissionCrew, type NewMissionCrewServices } from './storeNewMissionCrew.ts';

export interface SaveMissionServices
  extends NewMissionCrewServices,
    CatalogueAircraftFinder,
    Pick<SharedServices, 'save' | 'requestContext' | 'diagnostics' | 'clock'> {
  readonly missionCrewCoordinator: CrewChangeQueue;
  /**
   * True once the player's flight is being settled because the game server will shut down. From then on, the flight must not
   * change.
   */
  readonly maintenanceWritesFrozen: () => boolean;
  /** Returns the token of the mission that the server settled before a shutdown. That mission must not be stored again. */
  readonly maintenanceRetiredToken: () => string | null;
}

interface SentMission {
  readonly mission: ActiveMission;
  readonly phase: MissionPhase;
  /** The progress to store. Null leaves the stored one as it is. */
  readonly progress: StoredMissionProgress | null;
  /** When the page sent the mission. It may be stored later, because it has to wait for crew changes. */
  readonly at: number;
  /** The simulator's latest sample, or null when the flight isn't in the air. */
  readonly sample: DepartureGroundSample | null;
}

/** Forgets that an earlier attempt at this flight has failed. To be called when the player takes off again. */
const withoutFailure = (progress: StoredMissionProgress | null): StoredMissionProgress | null =>
  progress && { ...progress, flightValidation: { ...progress.flightValidation, invalidated: false } };

export const createMissionSaveHandler = (services: SaveMissionServices): PageCallHandlers['gamestate:save-active-mission'] => {
  const { save, requestContext, diagnostics, clock } = services;

  const store = (sent: SentMission): boolean | { readonly readySettlement: ServerSettlement } => {
    const db = save.getGameStateDb();
    const stored = readStoredMissionCrewState(db);
    const { phase, at } = sent;
    const given = withoutCheckRideAircraft(sent.mission);
    const isNew = !stored.mission || (stored.phase === 'COMPLETED' && phase !== 'COMPLETED');
    const isRetired = given.token !== undefined && given.token === services.maintenanceRetiredToken();
    if (isRetired || (given.isCheckRide && !isCurrentCheckRide(db, given))) return false;
    // A new mission with a leased aircraft isn't stored here, because the server has to reserve the aircraft first.
    if (isNew && isGeneralCrewMission(given) && readMissionAircraft(db, given.selectedAircraftId).isLeased) return false;
    const merged = mergeMissionCrewForSave(stored.mission, stored.phase, given, phase);
    if (!merged.ok) return false;

    const isKnown = stored.mission && (given.token || null) === (stored.mission.token || null);
    const takesOff = stored.phase === 'AT_DEPARTURE' && phase === 'IN_FLIGHT';
    const known = isKnown ? (takesOff ? withoutFailure(stored.progress) : stored.progress) : null;
    const { progress: safe, readySettlement } = mergeFlightSafetyProgress(known, sent.progress ?? known);
    const { fuelAircraftTypeId: knownFuelType, ...flown } = safe;
    const isFuelled = known && given.token && isGeneralCrewMission(given);
    const fuelAircraftTypeId = isFuelled ? findFuelAircraft(knownFuelType, takesOff, sent) : knownFuelType;
    const progress: StoredMissionProgress = {
      ...flown,
      ...(fuelAircraftTypeId && { fuelAircraftTypeId }),
      landingDetection: { ...safe.landingDetection, crashArmedAt: known?.landingDetection?.crashArmedAt ?? at },
    };
    db.transaction(() => {
      storeMission(db, merged.mission, phase, progress);
      if (isNew) confirmNewStoredMissionCrew(db, services);
    }).immediate();

    diagnostics.captureMissionDiagnosticState(false);
    if (phase !== stored.phase) recordPhase(db, merged.mission, stored, phase);
    return readySettlement ? { readySettlement } : true;
  };

  /** Returns the type of the aircraft that has taken off, for which the fuel is priced. */
  const findFuelAircraft = (known: string | undefined, takesOff: boolean, { phase, sample, at }: SentMission) => {
    if (phase === 'AT_DEPARTURE') return undefined;
    return known || (takesOff && recognizeTakeoffFuelAircraft(services, sample, at)) || undefined;
  };

  const recordPhase = (db: Database, mission: ActiveMission, before: StoredMission, phase: MissionPhase): void => {
    try {
      diagnostics.aircraftAudit.recordAircraftOperation('PLAYER_MISSION_STATE_CHANGED', {
        aircraft_instance_id: readMissionAircraft(db, mission.selectedAircraftId).instanceId,
        mission_id: numberOrTextAsText(mission.id) || null,
        from_icao: mission.departure ?? null,
        to_icao: mission.arrival ?? null,
        player_mission_phase_before: before.phase,
        player_mission_phase_after: phase,
      });
    } catch {
      // The mission has been stored, even if the audit log can't be written.
    }
  };

  return async (missionJson, phase, progressJson) => {
    if (services.maintenanceWritesFrozen()) return false;
    const sample = phase === 'IN_FLIGHT' ? diagnostics.simulatorState.departureGroundSample : null;
    const mission = parseAndCheckJson(missionJson, activeMissionShape);
    if (!mission?.id && !mission?.token) return false;
    const sent = { phase, sample, at: clock.now(), mission, progress: parseAndCheckJson(progressJson, missionProgressShape) };
    const context = requestContext.capture();
    return services.missionCrewCoordinator.run(() =>
      requestContext.isCurrent(context) ? requestContext.run(() => store(sent), context) : false,
    );
  };
};
