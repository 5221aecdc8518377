/** A mission that the player has accepted becomes the one in the save. */
import type { Database } from 'better-sqlite3';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { storedMission, storedProgress } from '../../rules/records/missionShapes.ts';
import { readStored } from '../../rules/shapes.ts';
import type { Ground } from '../ground/ground.ts';
import { isCurrentCheckRide, withoutCheckRideAircraft } from '../save/checkRides.ts';
import { isGeneralCrewMission } from '../save/crewSnapshot.ts';
import { DELETE_EMAIL_SQL } from '../save/schema/emails.ts';
import { readStoredMissionCrewState, storeMission } from '../save/storedMission.ts';
import type { AcceptancePayload } from '../serverLink/missionAcceptance.ts';
import { isNumber } from '../untypedFields.ts';
import { confirmNewStoredMissionCrew, type NewMissionCrewServices } from './newMissionCrew.ts';

export type AcceptedMissionServices = NewMissionCrewServices & Pick<Ground, 'save' | 'diagnostics' | 'clock'>;

/** How long hired crews go on before the player has to fly. */
const PREFLIGHT_GRACE_MS = 30 * 60_000;

type Accepted = Pick<AcceptancePayload, 'offer_token' | 'mission_id' | 'mission_json' | 'progress_json'>;

/** Null when the texts are no mission of this offer. */
export const readAcceptedMission = (
  accepted: Accepted,
): { readonly mission: ActiveMission; readonly progress: StoredMissionProgress } | null => {
  const mission = readStored(accepted.mission_json, storedMission);
  const progress = readStored(accepted.progress_json, storedProgress);
  const isIt = mission?.token === accepted.offer_token && mission.id === accepted.mission_id;
  return isIt && progress ? { mission: withoutCheckRideAircraft(mission), progress } : null;
};

/** The mission that leaves no room for another one: not a completed one, nor that of a check ride that is over. */
export const readMissionUnderWay = (db: Database): ActiveMission | null => {
  const { mission, phase } = readStoredMissionCrewState(db);
  const isOver = phase === 'COMPLETED' || (mission?.isCheckRide && !isCurrentCheckRide(db, mission));
  return isOver ? null : mission;
};

/** Raises a code when it can't be stored. Stored already, it stays as it is. */
export const createPersistAcceptedMission = (services: AcceptedMissionServices) => (payload: AcceptancePayload) => {
  const accepted = readAcceptedMission(payload);
  if (!accepted) throw new Error('MISSION_ACCEPTANCE_CONTEXT_MISMATCH');
  const { crewSnapshot, leaseAcceptance, ...given } = accepted.mission;
  const mission: ActiveMission = {
    ...given,
    ...(crewSnapshot && !isGeneralCrewMission(given) && { crewSnapshot }),
    ...(leaseAcceptance && payload.leased_aircraft_instance_id && { leaseAcceptance }),
  };
  const progress = { ...accepted.progress };
  // From now on, not from the click: the server may have been away for hours.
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
    // The mission has been accepted all the same.
    console.error('[v1:mission] the mail of the offer stays', error);
  }
};
