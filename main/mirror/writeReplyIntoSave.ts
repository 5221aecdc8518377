/** Writes all that a reply says about the company into the save. */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { ServerCrewMission } from '../../rules/records/server/autonomousCalls.ts';
import type { ServerMs } from '../../rules/times.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import { endStoredCheckRide } from '../save/checkRides.ts';
import { readMainHub } from '../save/gameState/airportDataInSave.ts';
import { writeHubReturnMail } from '../save/mailbox/aircraftMails.ts';
import { ensureAiWaitEmail } from '../save/mailbox/crewWaitsAfterMissionMail.ts';
import type { FindJapaneseName } from '../save/mailbox/mailSenderNames.ts';
import type { LeaseReturnNotice } from '../save/mailbox/writeLeaseReturnMail.ts';
import { projectAiFlightHistory } from '../save/storedAutonomousFlights.ts';
import { isCrewRosterMutationPath, V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { applyAircraftMirror } from './aircraftMirror.ts';
import { planAiReconcile } from './compareCrewMissionsWithServer.ts';
import type { EconomyMirror } from './economyMirror.ts';
import { applyEmployeeMirror } from './employeeMirror.ts';
import { applyInventoryMirror, applyVisitedMirror } from './itemsAndVisitedAirports.ts';
import { applyLeaseReturnMirror } from './leaseReturn.ts';
import { readAircraftLocalIds, readEmployeeLocalIds } from './localIdsOfAircraftAndStaff.ts';
import { localAircraftMaintenanceOverdue } from './maintenanceOverdue.ts';
import { reconcileAiSearchPlans } from './missionSearchStateOfCrew.ts';
import { reconcileStoredMissionCrew } from './playerMissionCrew.ts';
import { applyAiReconcile } from './reconcileAiMissions.ts';
import { computeShownTransitTimes } from './transitTimesForPage.ts';
import { endedAiMissionsOf, soldAircraftOf, type TrustedReply, userFieldsOf } from './trustedReply.ts';
import { commitMovementProjection } from './writeMovementIntoSave.ts';

/**
 * What writeReplyIntoSave needs beside the database and the reply. The maintenance, transit time
 * and economy steps all get their services from here, and `now` is one instant for the whole
 * reply, so everything written for it carries the same time.
 */
export interface ReplyWriterServices extends Pick<EconomyMirror, 'applyEconomyMirror'>, Pick<SharedServices, 'reference'> {
  readonly japaneseName: FindJapaneseName;
  /** Whether there is an open request to start a mission with the aircraft, or to move the aircraft. */
  readonly hasPendingAiSearchMutation: (aircraft: OwnedAircraftRow) => boolean;
  readonly now: ServerMs;
}

/** What the player must be told when everything is stored. */
export interface NewsForPlayer {
  /**
   * Becomes true when one of the two mail callbacks below reports success, and isn't set back
   * afterwards.
   */
  hasMail: boolean;
  returnedLease: LeaseReturnNotice | null;
}

/** To be called inside a transaction. */
export const writeReplyIntoSave = (
  db: Database,
  services: ReplyWriterServices,
  path: string,
  body: unknown,
  reply: TrustedReply,
): NewsForPlayer => {
  const { reference, japaneseName, now } = services;
  const time = new Date(now).toISOString();
  const news: NewsForPlayer = { hasMail: false, returnedLease: null };
  // Shared by the missions that end in the commit and the one that starts after it, so both judge
  // overdue maintenance by the same rule.
  const maintenanceOverdue = (aircraft: OwnedAircraftRow) => localAircraftMaintenanceOverdue(db, reference, aircraft);

  // The reply names either one aircraft or a list; `flat` turns both into a list.
  const named = reply.aircraft ? [reply.aircraft].flat() : [];
  // Aircraft that leave the company are kept out of the fleet, because commitMovementProjection
  // throws for an aircraft without a row. If the reply names A, B with status SOLD and C as the
  // returned lease, only A stays.
  const fleet = named.filter(({ instance_id, status }) => status !== 'SOLD' && instance_id !== reply.lease_returned_instance_id);
  // The list takes precedence: `employee` is read only when `employees` is missing. People whose
  // contract is still PENDING aren't written as staff.
  const staff = (reply.employees ?? (reply.employee ? [reply.employee] : [])).filter(
    ({ contract_status }) => contract_status !== 'PENDING',
  );
  // Must come before commitMovementProjection, which looks up the row of each aircraft in `fleet`
  // and throws if there is none.
  applyAircraftMirror(db, services, fleet, path === V1_MUTATIONS.marketUsedPurchase ? 'used' : 'new');
  if (staff.length > 0) applyEmployeeMirror(db, services, staff);

  // Only computed here. The commit writes these patches after the movement fields, so they win
  // where both set the same column. It gets `named`, not `fleet`, so sold and returned aircraft
  // are included.
  const aircraftPatches = computeShownTransitTimes(db, reference, reply, named, now);
  if (reply.lease_returned && reply.lease_returned_instance_id) {
    news.returnedLease = endLease(db, services, reply, reply.lease_returned_instance_id);
  }
  // No notice is passed for a sale and the result is ignored, so `returnedLease` stays as the
  // lease step left it.
  for (const instanceId of soldAircraftOf(path, reply)) applyLeaseReturnMirror(db, instanceId);
  if (reply.completed_flight) projectAiFlightHistory(db, [reply.completed_flight]);
  // The token is taken from the request that was sent, not from the reply.
  if (path === V1_MUTATIONS.checkRideGrant) endStoredCheckRide(db, textOrEmpty(fieldsOf(body).offer_token));

  // Its own transaction nests in the caller's as a savepoint, and an error passes on to the
  // caller. The returned aircraft is taken out of the movement too, since a movement for an
  // aircraft without a row throws.
  commitMovementProjection(
    db,
    {
      userFields: userFieldsOf(path, reply),
      company: reply.company,
      movement: reply.movement && {
        ...reply.movement,
        aircraft: reply.movement.aircraft.filter(({ instance_id }) => instance_id !== reply.lease_returned_instance_id),
      },
      aircraft: fleet,
      employees: [...(reply.crew_growth ?? []), ...(reply.mechanics ?? [])],
      aircraftPatches,
      endedSessions: endedAiMissionsOf(path, body, reply),
      maintenanceOverdue,
      onWaitAfterMission: (aircraftId, sessionId) => {
        if (ensureAiWaitEmail(db, aircraftId, sessionId, japaneseName)) news.hasMail = true;
      },
      // The hub is read when the callback runs. By then the commit has stored the hub that the
      // reply names, so the mail tells the current one. The session id is part of the mail's key:
      // session s1 gives "ai-return:s1".
      onReservedHubReturn: ({ server_instance_id: instanceId }, sessionId) => {
        const hub = readMainHub(db) ?? '';
        if (writeHubReturnMail(db, instanceId ?? '', `ai-return:${sessionId}`, hub, japaneseName)) news.hasMail = true;
      },
    },
    now,
  );
  // Deleted only after the commit, which throws if the reply still lists an employee who has no
  // row.
  if (path === V1_MUTATIONS.employeeFire && reply.instance_id) {
    db.prepare('DELETE FROM hired_employees WHERE server_instance_id = ?').run(reply.instance_id);
  }
  // Needs the rows written above, because startSession translates the server's ids with what the
  // save holds now.
  if (path === V1_MUTATIONS.aiMissionStart && reply.session) startSession(db, reply.session, time, maintenanceOverdue);
  reconcileAiSearchPlans(db, services.hasPendingAiSearchMutation);

  if (reply.inventory) applyInventoryMirror(db, reply.inventory, time);
  if (reply.visited_airports) applyVisitedMirror(db, reply.visited_airports);
  // Throwing makes the caller's transaction undo everything that this reply has written so far.
  if (reply.economy && !services.applyEconomyMirror(reply.economy)) throw new Error('MOVEMENT_ECONOMY_PROJECTION_FAILED');
  // The reply might name only some of the employees, so the mission's crew is read from the save.
  if (isCrewRosterMutationPath(path)) reconcileStoredMissionCrew(db);
  return news;
};

/**
 * Searches the reply's own aircraft instead of the filtered fleet, from which the returned
 * aircraft was removed. If the reply doesn't name it, the notice has no name or registration. A
 * type that the catalogue lacks is shown by its id.
 */
const endLease = (
  db: Database,
  { reference, japaneseName }: ReplyWriterServices,
  reply: TrustedReply,
  instanceId: string,
): LeaseReturnNotice | null => {
  const aircraft = [reply.aircraft ?? []].flat().find(({ instance_id }) => instance_id === instanceId);
  return applyLeaseReturnMirror(db, instanceId, {
    id: reply.lease_return_event_id ?? null,
    metadata: {
      ...(aircraft && {
        aircraft_name: reference.aircraft.getById(aircraft.aircraft_type_id)?.display_name ?? aircraft.aircraft_type_id,
        registration: aircraft.registration,
      }),
      required_fee: reply.lease_return_required_fee ?? null,
    },
    japaneseName,
  });
};

const startSession = (
  db: Database,
  session: ServerCrewMission,
  now: string,
  maintenanceOverdue: (aircraft: OwnedAircraftRow) => boolean,
): void => {
  const ids = { aircraft: readAircraftLocalIds(db), employees: readEmployeeLocalIds(db) };
  const aircraftId = ids.aircraft.get(session.aircraft_instance_id);
  const isActive = session.status === 'ACTIVE';
  // A late answer can name an aircraft that has been sold since. That is an error only if the mission is still active.
  if (aircraftId === undefined && isActive) throw new Error('AI_START_AIRCRAFT_UNMAPPED');
  // Only an active session also looks for missions by aircraft. With aircraft 4 the parameters are
  // the session id and 4; for an ended session the second is null, and `aircraft_own_id = NULL`
  // matches no row in SQL. So an ended session can't draw in another mission that its aircraft
  // flies by now.
  const missions = db
    .prepare<[string, number | null], AiMissionRow>(
      'SELECT * FROM ai_missions WHERE server_session_id = ? OR aircraft_own_id = ?',
    )
    .all(session.session_id, (isActive && aircraftId) || null);
  // The plan compares only the rows found above with this one session, so missions of other
  // aircraft don't take part.
  applyAiReconcile(db, planAiReconcile(missions, [session], ids), [session], now, { maintenanceOverdue });
};
