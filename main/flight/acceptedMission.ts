/** Puts an accepted mission into the save, as the player's active mission. */
import type { Database } from 'better-sqlite3';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { activeMissionShape, missionProgressShape } from '../../rules/records/missionShapes.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';
import { isNumber } from '../readUntypedValues.ts';
import { isCurrentCheckRide, withoutCheckRideAircraft } from '../save/checkRides.ts';
import { isGeneralCrewMission } from '../save/crewSnapshotInMission.ts';
import { DELETE_EMAIL_SQL } from '../save/schema/emails.ts';
import { readStoredMissionCrewState, storeMission } from '../save/storedMission.ts';
import type { AcceptancePayload } from '../serverLink/missionAcceptance.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { confirmNewStoredMissionCrew, type NewMissionCrewServices } from './storeNewMissionCrew.ts';

export type AcceptedMissionServices = NewMissionCrewServices & Pick<SharedServices, 'save' | 'diagnostics' | 'clock'>;

/** How long hired crews go on flying after the player has accepted a mission, but hasn't taken off. */
const PREFLIGHT_GRACE_MS = 30 * 60_000;

type Accepted = Pick<AcceptancePayload, 'offer_token' | 'mission_id' | 'mission_json' | 'progress_json'>;

/** Returns the accepted mission and its progress, or null when they can't be read or belong to another offer. */
export const parseAcceptedMissionJson = (
  accepted: Accepted,
): { readonly mission: ActiveMission; readonly progress: StoredMissionProgress } | null => {
  const mission = parseAndCheckJson(accepted.mission_json, activeMissionShape);
  const progress = parseAndCheckJson(accepted.progress_json, missionProgressShape);
  const isIt = mission?.token === accepted.offer_token && mission.id === accepted.mission_id;
  return isIt && progress ? { mission: withoutCheckRideAircraft(mission), progress } : null;
};

/** Returns the player's mission, or null when there is none, or when the mission or check ride is over. */
export const readMissionUnderWay = (db: Database): ActiveMission | null => {
  const { mission, phase } = readStoredMissionCrewState(db);
  const isOver = phase === 'COMPLETED' || (mission?.isCheckRide && !isCurrentCheckRide(db, mission));
  return isOver ? null : mission;
};

/** Stores the accepted mission, unless it is stored already. Throws a code when it can't be stored. */
export const createAcceptedMissionWriter = (services: AcceptedMissionServices) => (payload: AcceptancePayload) => {
  const accepted = parseAcceptedMissionJson(payload);
  if (!accepted) throw new Error('MISSION_ACCEPTANCE_CONTEXT_MISMATCH');
  const { crewSnapshot, leaseAcceptance, ...given } = accepted.mission;
  const mission: ActiveMission = {
    ...given,
    ...(crewSnapshot && !isGeneralCrewMission(given) && { crewSnapshot }),
    ...(leaseAcceptance && payload.leased_aircraft_instance_id && { leaseAcceptance }),
  };
  const progress = { ...accepted.progress };
  // The hired crews can go on flying for `PREFLIGHT_GRACE_MS` from now. If that time began at the player's click, it might be
  // over already, because the server can be unreachable for hours.
  if (isNumber(progress.preflightGraceExpiresAt)) progress.preflightGraceExpiresAt = services.clock.now() + PREFLIGHT_GRACE_MS;

  const db = services.save.getGameStateDb();
  const store = db.transaction(() => {
    if (mission.isCheckRide && !isCurrentCheckRide(db, mission)) throw new Error('CHECK_RIDE_CHANGED');
    const stored = readMissionUnderWay(db);
    if (stored && stored.token !== payload.offer_token) throw new Error('ACTIVE_MISSION_EXISTS');
    if (stored) return;
    storeMission(db, mission, 'IDLE', progress);
    confirmNewStoredMissionCrew(db, services);
  });
  store.immediate();
  deleteOfferMail(db, payload);
  services.diagnostics.captureMissionDiagnosticState(false);
};

const deleteOfferMail = (db: Database, { underground_email_id }: AcceptancePayload): void => {
  try {
    if (isNumber(underground_email_id)) db.prepare(DELETE_EMAIL_SQL).run(underground_email_id);
  } catch (error) {
    // The mission has been accepted, even if the mail with the offer can't be deleted.
    console.error('[v1:mission] the mail of the offer stays', error);
  }
};
