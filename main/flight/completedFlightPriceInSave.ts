/** Collects from the save what the server needs for pricing a flight, and stores the price. */
import type { Database } from 'better-sqlite3';
import type { MissionPrepareInput } from '../../bridge/v1/missions.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { EmployeeAssignment } from '../mirror/playerMissionCrew.ts';
import { isNumber } from '../readUntypedValues.ts';
import { isGeneralCrewMission, readMissionCrewSnapshot } from '../save/crewSnapshotInMission.ts';
import { readStoredMissionCrewState, storeMissionProgress } from '../save/storedMission.ts';
import { buildCompletePayload, type FlightPriceRequestResult, type FlownMission } from './completedFlightPriceRequest.ts';
import { mergeFlightSafetyProgress, readSubMillisecondClock } from './mergeFlightProgressFromPage.ts';

/** Returns how many seconds the flight had lasted when the player clicked to complete it. Undefined before that click. */
export const frozenMissionXpSeconds = (db: Database, offerToken: string): number | undefined => {
  const { mission, progress } = readStoredMissionCrewState(db);
  const settled = mission?.token === offerToken ? progress?.rewardTiming?.xpTiming?.settledSec : undefined;
  return isNumber(settled) && settled >= 0 ? Math.floor(settled) : undefined;
};

/** Calls `buildCompletePayload` with the aircraft and the staff of the save. */
export const buildPriceRequestWithSavedFleetAndStaff = (db: Database, flown: FlownMission): FlightPriceRequestResult =>
  buildCompletePayload(
    flown,
    db
      .prepare<[], Pick<OwnedAircraftRow, 'id' | 'server_instance_id'>>('SELECT id, server_instance_id FROM owned_aircraft')
      .all(),
    db
      .prepare<[], EmployeeAssignment>(
        'SELECT hired_id, server_instance_id, assigned_aircraft_id, pilot_slot, role, status FROM hired_employees',
      )
      .all(),
  );

/**
 * Builds the request to price a flight. The crew, the aircraft's type and the time come from the save, which is more reliable
 * than the page.
 */
export const buildCanonicalCompletePayload = (db: Database, input: MissionPrepareInput): FlightPriceRequestResult => {
  const { mission, progress } = readStoredMissionCrewState(db);
  const { offerToken, aircraftLocalId, copilotHiredId, airborneSec, blockSec, landingGrade, timePolicy } = input;
  const xpElapsedSec = frozenMissionXpSeconds(db, offerToken) ?? input.xpElapsedSec;
  const isGeneral = mission?.token === offerToken && isGeneralCrewMission(mission);
  const crewSnapshot = isGeneral ? readMissionCrewSnapshot(mission) : null;
  const built = buildPriceRequestWithSavedFleetAndStaff(db, {
    offerToken,
    aircraftLocalId,
    copilotHiredId,
    ...(crewSnapshot && { crewSnapshot }),
    ...(isNumber(airborneSec) && { airborneSec }),
    ...(isNumber(blockSec) && { blockSec }),
    ...(isNumber(xpElapsedSec) && { xpElapsedSec }),
    ...(timePolicy && { timePolicy }),
    ...(landingGrade && { landingGrade }),
  });
  const fuelType = isGeneral && progress?.fuelAircraftTypeId;
  return built.ok && fuelType ? { ok: true, payload: { ...built.payload, fuel_aircraft_type_id: fuelType } } : built;
};

/**
 * Stores the flight's price, unless the save holds another mission. Returns false when the flight had crashed before. `isPaid`
 * tells whether the server has already paid this price.
 */
export const recordMissionPrepareReady = (
  db: Database,
  offerToken: string,
  settlement: ServerSettlement | null,
  isPaid = false,
): boolean => {
  const { mission, progress: stored } = readStoredMissionCrewState(db);
  if (mission?.token !== offerToken) return true;
  const { progress } = mergeFlightSafetyProgress(stored, stored);
  if (progress.landingDetection?.crashDetected) return false;
  const { confirmedAt = readSubMillisecondClock(), isPaid: wasPaid = false } = progress.settlementPrep ?? {};
  const price = { requested: true, ready: true, settlement, blockedCode: null, confirmedAt };
  const settlementPrep = { ...price, isPaid: isPaid || wasPaid };
  storeMissionProgress(db, { ...progress, settlementPrep });
  return true;
};

/** To be called when the server refuses to pay the price that it had promised. The player can then give up the mission. */
export const recordSettlementRefused = (db: Database, offerToken: string, blockedCode: string): void => {
  const { mission, progress } = readStoredMissionCrewState(db);
  if (mission?.token !== offerToken) return;
  const settlementPrep = { requested: true, ready: false, settlement: null, blockedCode, isPayRefused: true };
  storeMissionProgress(db, { ...progress, settlementPrep, report: null });
};

/** To be called when the server refuses the rating for good. The check ride goes on as if the player hadn't completed it yet. */
export const recordCheckRideRatingRefused = (db: Database, offerToken: string): void => {
  const { mission, progress } = readStoredMissionCrewState(db);
  if (mission?.token === offerToken) storeMissionProgress(db, { ...progress, report: null });
};
