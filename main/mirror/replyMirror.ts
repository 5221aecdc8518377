/**
 * When the server has answered a request that changes the company, writes the reply into the save, whole or not at all. The
 * server has already booked the change, so if the writing fails, all further changes have to wait until it has succeeded.
 */
import type { ServerMaintenanceSession } from '../../rules/records/server/autonomousCalls.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import { projectRewardMails, rewardMailSender } from '../save/mailbox/storedServerMails.ts';
import { findCompanyChangingCall, V1_MUTATIONS } from '../serverLink/changes.ts';
import type { V1CallerServices } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import type { AircraftMaintenanceJobList } from './aircraftMaintenanceJobList.ts';
import type { EconomyMirror } from './economyMirror.ts';
import type { MovementProjections } from './movementProjection.ts';
import { applyPaidNameChange } from './paidNameChange.ts';
import { dropFieldsOlderThanSave, endedAiMissionsOf, isReplyForSave, type TrustedReply } from './trustedReply.ts';
import { type NewsForPlayer, type ReplyWriterServices, writeReplyIntoSave } from './writeReplyIntoSave.ts';

export type ReplyMirrorServices = Omit<ReplyWriterServices, 'now' | 'japaneseName'> &
  EconomyMirror &
  Pick<MovementProjections, 'raiseMovementCommitVersion' | 'publishMovementProjection'> &
  Pick<AircraftMaintenanceJobList, 'noteMaintenanceSession'> &
  Pick<SharedServices, 'save' | 'mailbox' | 'requestContext' | 'diagnostics' | 'pushToWindow' | 'clock'> & {
    readonly shownRequests: ReadonlySet<string>;
  };

/**
 * Returns the function that writes a reply into the save. `v1Caller` calls it with each reply to a request that changes
 * something.
 */
export const createReplyMirror = (services: ReplyMirrorServices): V1CallerServices['applyMutation'] => {
  const { save, mailbox, clock, raiseMovementCommitVersion } = services;

  const claimRewardMail = (body: unknown, { mail, economy }: ServerReplyData<'POST /v1/reward-mails/claim'>): void => {
    if (mail.campaign_id !== fieldsOf(body).campaign_id) throw new Error('REWARD_MAIL_ID_MISMATCH');
    const db = save.getGameStateDb();
    db.transaction(() => {
      projectRewardMails(db, [mail], rewardMailSender(db));
      if (services.applyEconomyMirrorOutcome(economy) === 'failed') throw new Error('REWARD_ECONOMY_PROJECTION_FAILED');
    }).immediate();
    raiseMovementCommitVersion();
    mailbox.notifyEmailAdded();
  };

  const announce = ({ hasMail, returnedLease }: NewsForPlayer, path: string, { aircraft }: TrustedReply): void => {
    if (hasMail || returnedLease) mailbox.notifyEmailAdded();
    if (returnedLease) services.pushToWindow('v1:lease-returned', returnedLease);
    if (findCompanyChangingCall(path)?.save !== 'acquires') return;
    for (const { instance_id, transit_to_icao } of [aircraft ?? []].flat()) {
      // If the aircraft is still on its way, the player gets the mail about it on its arrival.
      if (!transit_to_icao) mailbox.ensureAircraftAcquiredEmail(instance_id);
    }
  };

  /** Records the state of the hired crews before and after the change. This shows later why a crew came home. */
  const recordCrews = <Result>(path: string, body: unknown, reply: TrustedReply, write: () => Result): Result => {
    if (!path.includes('/ai-missions/') && path !== V1_MUTATIONS.employeeFire) return write();
    const { captureMissionDiagnosticState, missionDiagnosticHistory } = services.diagnostics;
    captureMissionDiagnosticState();
    const result = write();
    captureMissionDiagnosticState();
    const { accountId } = services.requestContext.capture();
    for (const { sessionId, state } of endedAiMissionsOf(path, body, reply)) {
      const status = state === 'DONE' ? 'DONE' : 'REMOVED';
      missionDiagnosticHistory.record(accountId, 'AI', sessionId, 'SERVER_RESULT', { status, operation: path });
    }
    return result;
  };

  return (path, body, data, repeatedId = '') => {
    if (path === V1_MUTATIONS.accountRename) {
      applyPaidNameChange(save.getGameStateDb(), data, services.applyEconomyMirrorOutcome);
      return undefined;
    }
    if (path === V1_MUTATIONS.rewardMailClaim) {
      // The reply was checked on arrival, so it has this type.
      claimRewardMail(body, data as ServerReplyData<'POST /v1/reward-mails/claim'>);
      return undefined;
    }
    const reply = data as TrustedReply;
    if (!isReplyForSave(path, reply)) return undefined;

    const db = save.getGameStateDb();
    const writer = { ...services, japaneseName: mailbox.emailEmployeeJapaneseName, now: clock.serverNow() };
    const write = db.transaction((told: TrustedReply) => writeReplyIntoSave(db, writer, path, body, told));
    let isOutdated = false;
    const news = recordCrews(path, body, reply, () => {
      try {
        return write.immediate(reply);
      } catch (error) {
        // If the server has repeated an old answer that no longer fits the save, only the ended missions and the sold or returned
        // aircraft in this answer are written.
        isOutdated = services.shownRequests.has(repeatedId);
        if (!isOutdated) throw error;
        return write.immediate(dropFieldsOlderThanSave(reply));
      }
    });
    // Replies to maintenance calls were checked on arrival, so they contain a session.
    if (path.startsWith('/v1/maintenance/') && !isOutdated)
      services.noteMaintenanceSession(fieldsOf(data).session as ServerMaintenanceSession);
    raiseMovementCommitVersion();
    const projection = services.publishMovementProjection();
    announce(news, path, reply);
    return projection;
  };
};
