/** What the server prices a flight by, and what it owes for it. */
import type { Database } from 'better-sqlite3';
import type { MissionPrepareInput } from '../../bridge/v1/missions.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { SeatedEmployee } from '../mirror/confirmCrew.ts';
import { isGeneralCrewMission, readMissionCrewSnapshot } from '../save/crewSnapshot.ts';
import { readStoredMissionCrewState, storeMissionProgress } from '../save/storedMission.ts';
import { isNumber } from '../untypedFields.ts';
import { buildCompletePayload, type CompletePayload, type FlownMission } from './completePayload.ts';
import { exactTime, mergeFlightSafetyProgress } from './flightSafety.ts';

/** The flight's seconds as they stood at the player's click. Undefined before it. */
export const frozenMissionXpSeconds = (db: Database, offerToken: string): number | undefined => {
  const { mission, progress } = readStoredMissionCrewState(db);
  const settled = mission?.token === offerToken ? progress?.rewardTiming?.xpTiming?.settledSec : undefined;
  return isNumber(settled) && settled >= 0 ? Math.floor(settled) : undefined;
};

/** Adds the ids by which the server knows the aircraft and, without a crew snapshot, whoever sits in it now. */
export const buildSavedCompletePayload = (db: Database, flown: FlownMission): CompletePayload =>
  buildCompletePayload(
    flown,
    db
      .prepare<[], Pick<OwnedAircraftRow, 'id' | 'server_instance_id'>>('SELECT id, server_instance_id FROM owned_aircraft')
      .all(),
    db
      .prepare<[], SeatedEmployee>(
        'SELECT hired_id, server_instance_id, assigned_aircraft_id, pilot_slot, role, status FROM hired_employees',
      )
      .all(),
  );

/** The save knows better than the page who flew, what, and for how long. */
export const buildCanonicalCompletePayload = (db: Database, input: MissionPrepareInput): CompletePayload => {
  const { mission, progress } = readStoredMissionCrewState(db);
  const { offerToken, aircraftLocalId, copilotHiredId, airborneSec, blockSec, landingGrade, timePolicy } = input;
  const xpElapsedSec = frozenMissionXpSeconds(db, offerToken) ?? input.xpElapsedSec;
  const isGeneral = mission?.token === offerToken && isGeneralCrewMission(mission);
  const crewSnapshot = isGeneral ? readMissionCrewSnapshot(mission) : null;
  const built = buildSavedCompletePayload(db, {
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

/** False when the flight has crashed before. Of another mission nothing is stored. `isPaid`: not only promised. */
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
  const { confirmedAt = exactTime(), isPaid: wasPaid = false } = progress.settlementPrep ?? {};
  const price = { requested: true, ready: true, settlement, blockedCode: null, confirmedAt };
  const settlementPrep = { ...price, isPaid: isPaid || wasPaid };
  storeMissionProgress(db, { ...progress, settlementPrep });
  return true;
};

/** The server doesn't pay what it had promised: the mission can be given up. */
export const recordSettlementRefused = (db: Database, offerToken: string, blockedCode: string): void => {
  const { mission, progress } = readStoredMissionCrewState(db);
  if (mission?.token !== offerToken) return;
  const settlementPrep = { requested: true, ready: false, settlement: null, blockedCode, isPayRefused: true };
  storeMissionProgress(db, { ...progress, settlementPrep, report: null });
};

/** The server refuses the rating for good: the check ride goes on as if it hadn't been reported. */
export const recordGrantRefused = (db: Database, offerToken: string): void => {
  const { mission, progress } = readStoredMissionCrewState(db);
  if (mission?.token === offerToken) storeMissionProgress(db, { ...progress, report: null });
};
