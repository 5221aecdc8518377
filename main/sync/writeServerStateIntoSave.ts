/** Writes the server's state of the whole company into the save. If one part fails, the save stays as it was. */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { CompanyStateOnServer } from '../../rules/records/server/accountCalls.ts';
import type { ServerMs } from '../../rules/times.ts';
import { readRewardEventDisplay } from '../company/eventsWithExtraRewards.ts';
import type { AircraftMaintenanceJobList } from '../mirror/aircraftMaintenanceJobList.ts';
import { applyAircraftMirror } from '../mirror/aircraftMirror.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { applyEmployeeMirror } from '../mirror/employeeMirror.ts';
import { applyInventoryMirror, applyVisitedMirror } from '../mirror/itemsAndVisitedAirports.ts';
import { applyLeaseReturnMirror } from '../mirror/leaseReturn.ts';
import { applyAircraftMapping, reconcileAircraft } from '../mirror/matchAircraftWithServer.ts';
import { applyMirrorRow } from '../mirror/mirrorRows.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import { reconcileStoredMissionCrew } from '../mirror/playerMissionCrew.ts';
import { planServerMirror } from '../mirror/playerRowFromServer.ts';
import { repairReferencesToLostRows } from '../mirror/repairReferencesToLostRows.ts';
import { commitMovementProjection, setHub } from '../mirror/writeMovementIntoSave.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import { projectRecoveredFlights } from '../save/ledger/addFlightsRecoveredFromServer.ts';
import { projectRewardMails, rewardMailSender } from '../save/mailbox/storedServerMails.ts';
import type { LeaseReturnNotice } from '../save/mailbox/writeLeaseReturnMail.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import { projectAiFlightHistory } from '../save/storedAutonomousFlights.ts';
import { readLocalActiveMission } from '../save/storedMission.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { removeServerAbsentAssets } from './aircraftAndStaffNotOnServer.ts';
import { rememberAircraftBeforeSync } from './logAircraftChangedBySync.ts';

interface ServerStateWriterServices
  extends Pick<EconomyMirror, 'applyEconomyMirrorOutcome' | 'forgetEconomyVersion'>,
    Pick<MovementProjections, 'raiseMovementCommitVersion'>,
    Pick<AuthorityState, 'pushAuthority'>,
    Pick<AircraftMaintenanceJobList, 'setMaintenanceSessions'>,
    Pick<SharedServices, 'reference' | 'mailbox' | 'diagnostics' | 'pushToWindow' | 'clock'> {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb' | 'getFlightLogDb'>;
}

export interface ServerStateWriter {
  /** Throws when any part of the state can't be written. */
  applyServerSync(state: CompanyStateOnServer): void;
}

export const createServerStateWriter = (services: ServerStateWriterServices): ServerStateWriter => {
  const { save, mailbox } = services;
  return {
    applyServerSync: (state) => {
      const display = readRewardEventDisplay(state.reward_events, state.server_time, services.clock.now());
      const db = save.getGameStateDb();
      const returned = db.transaction(() => writeState(db, services, state)).immediate();
      const { recovered_flights } = fieldsOf(state);
      if (Array.isArray(recovered_flights)) projectRecoveredFlights(save.getFlightLogDb(), recovered_flights);
      services.setMaintenanceSessions(state.maintenance ?? []);
      services.pushAuthority({ type: 'REWARD_EVENTS_RECEIVED', display });
      services.raiseMovementCommitVersion();
      if (state.reward_mails) mailbox.notifyEmailAdded();
      if (returned.length > 0) mailbox.notifyEmailAdded();
      for (const notice of returned) services.pushToWindow('v1:lease-returned', notice);
    },
  };
};

/** Runs `work`. If it fails, logs `message`, and throws the error again. */
const orLog = <Result>(message: string, work: () => Result): Result => {
  try {
    return work();
  } catch (error) {
    console.error(message, error);
    throw error;
  }
};

/** Writes the server's state into the save. Returns a notice for the player about each leased aircraft that has been returned. */
const writeState = (db: Database, services: ServerStateWriterServices, state: CompanyStateOnServer): LeaseReturnNotice[] => {
  const { reference, mailbox } = services;
  const now = services.clock.serverNow();
  const mirror = { reference, now };
  if (state.reward_mails) projectRewardMails(db, state.reward_mails, rewardMailSender(db));
  if (state.ai_flight_history) projectAiFlightHistory(db, state.ai_flight_history);
  const recordChanges = rememberAircraftBeforeSync(db, services.diagnostics.aircraftAudit);

  const aircraft = orLog('[v1:sync] 기체 복구 실패', () => applyAircraftMirror(db, mirror, state.aircraft));
  if (aircraft.inserted > 0) console.log(`[v1:sync] 기체 복구 ${aircraft.inserted}대`);
  const staff = orLog('[v1:sync] 직원 복구 실패', () => applyEmployeeMirror(db, mirror, state.employees, true));
  if (staff.inserted + staff.removed > 0) {
    console.log(`[v1:sync] 직원 투영 복구 생성 ${staff.inserted}명 / 중복 제거 ${staff.removed}명`);
  }
  orLog('[v1:sync] 기체 매핑 복구 실패', () => linkAircraft(db, state));
  repairReferencesToLostRows(db);
  removeServerAbsentAssets(db, state);
  orLog('[v1:sync] 미러 적용 실패', () => writeCompany(db, state, now));
  recordChanges(state.aircraft);

  const returned = (state.lease_return_events ?? []).flatMap(
    ({ id, aircraft_instance_id, ...metadata }) =>
      applyLeaseReturnMirror(db, aircraft_instance_id, { id, metadata, japaneseName: mailbox.emailEmployeeJapaneseName }) ?? [],
  );
  // The money comes last: its version is remembered outside the save, where a later failure wouldn't undo it.
  services.forgetEconomyVersion();
  if (state.economy && services.applyEconomyMirrorOutcome(state.economy) === 'failed') {
    throw new Error('MOVEMENT_ECONOMY_PROJECTION_FAILED');
  }
  return returned;
};

const linkAircraft = (db: Database, { aircraft }: CompanyStateOnServer): void => {
  const local = db
    .prepare<[], Pick<OwnedAircraftRow, 'id' | 'server_instance_id'>>('SELECT id, server_instance_id FROM owned_aircraft')
    .all();
  const { matched, unmapped, notOwnedByServer } = reconcileAircraft(aircraft, local);
  const unlinked = new Set(local.flatMap(({ id, server_instance_id }) => (server_instance_id ? [] : [id])));
  const repaired = matched.filter(({ localId }) => unlinked.has(localId));
  const idsOf = (rows: typeof unmapped) => rows.map(({ id }) => id);
  if (repaired.length > 0) {
    applyAircraftMapping(db, repaired);
    const ids = repaired.map(({ localId }) => localId);
    console.log(`[v1:sync] 기체 매핑 복구 ${repaired.length}건`, ids);
  }
  if (unmapped.length > 0) console.warn('[v1:sync] 서버 인스턴스를 특정할 수 없는 로컬 기체:', idsOf(unmapped));
  if (notOwnedByServer.length > 0) console.warn('[v1:sync] 서버가 소유를 인정하지 않는 로컬 기체:', idsOf(notOwnedByServer));
};

const writeCompany = (db: Database, state: CompanyStateOnServer, now: ServerMs): void => {
  const { userStatus, hubIcao } = planServerMirror({ ...state, economy: null });
  commitMovementProjection(db, { aircraft: state.aircraft }, now);
  applyMirrorRow(db, 'user_status', 1, userStatus);
  applyInventoryMirror(db, state.inventory, new Date(now).toISOString());
  applyVisitedMirror(db, state.visited_airports ?? []);
  // A mission that can't be read is left alone: an error here would keep the player out of the game.
  if (readLocalActiveMission(db)) reconcileStoredMissionCrew(db, state.employees);
  setHub(db, hubIcao);
};
