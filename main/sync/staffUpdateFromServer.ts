/** Reads the whole staff from the server again, and writes it into the save. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import { applyEmployeeMirror } from '../mirror/employeeMirror.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import { reconcileStoredMissionCrew } from '../mirror/playerMissionCrew.ts';
import { readServerDataNotOlderThanSave } from '../mirror/readServerDataNotOlderThanSave.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import { findCompanyChangingCall, V1_MUTATIONS } from '../serverLink/changes.ts';
import type { RequestJournal } from '../serverLink/requestJournal.ts';
import { retryAfterPause, retryWhilePlayerWaits } from '../serverLink/retryWhilePlayerWaits.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface StaffUpdateServices
  extends MovementProjections,
    Pick<SharedServices, 'save' | 'reference' | 'requestContext' | 'clock'> {
  readonly v1Caller: Pick<V1Caller, 'get'>;
  readonly requestJournal: Pick<RequestJournal, 'pending' | 'complete'>;
  readonly missionCrewCoordinator: CrewChangeQueue;
}

/**
 * Removes requests of the first versions from the request journal. They can't be repeated, because their bodies weren't stored,
 * and an open crew change would keep all hired crews on the ground. To be called within `missionCrewCoordinator`, after the
 * server's state has shown whether the requests were done.
 */
export const forgetUnrepeatableRequests = (
  journal: StaffUpdateServices['requestJournal'],
  accountId: string | null,
  isShown: (request: RequestJournalEntry) => boolean,
): void => {
  for (const request of journal.pending()) {
    const isUnknown = request.body === undefined && findCompanyChangingCall(request.endpoint)?.asksAgain === 'late';
    if (request.accountId === accountId && isUnknown && isShown(request)) journal.complete(request.requestId);
  }
};

type Outcome = Awaited<ReturnType<PageCallHandlers['v1:employee-mirror-sync']>>;

export const createStaffUpdateFromServer = (services: StaffUpdateServices): PageCallHandlers['v1:employee-mirror-sync'] => {
  const { save, reference, requestContext, clock } = services;
  const run = (): Promise<Outcome> =>
    services.missionCrewCoordinator.run(async () => {
      const context = requestContext.capture();
      // If somebody is hired while the server writes its list, `readServerDataNotOlderThanSave` reads the list again.
      const read = () => services.v1Caller.get('employeeList');
      const answer = await readServerDataNotOlderThanSave(services, requestContext, read, 'STALE_EMPLOYEE_SNAPSHOT');
      if (!answer.ok) return { ok: false, code: answer.code, retryable: answer.retryable };

      const db = save.getGameStateDb();
      const { employees } = answer.data;
      const counts = db
        .transaction(() => {
          const mirrored = applyEmployeeMirror(db, { reference, now: clock.serverNow() }, employees, true);
          reconcileStoredMissionCrew(db, employees);
          return mirrored;
        })
        .immediate();
      const seats: readonly string[] = [V1_MUTATIONS.employeeAssign, V1_MUTATIONS.employeeAssignBatch];
      forgetUnrepeatableRequests(services.requestJournal, context.accountId, ({ endpoint }) => seats.includes(endpoint));
      services.raiseMovementCommitVersion();
      services.publishMovementProjection();
      return { ok: true, ...counts };
    });
  return () => {
    const context = requestContext.capture();
    return retryWhilePlayerWaits(clock, run(), (result) =>
      !result.ok && result.retryable && requestContext.isCurrent(context) ? retryAfterPause(clock, run) : null,
    );
  };
};
