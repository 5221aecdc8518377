/** Lists the mails that the server sends to players, and claims the miles in them. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import type { MovementProjections } from '../mirror/movementProjection.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import { isServerMailId, projectRewardMails, rewardMailSender } from '../save/mailbox/storedServerMails.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { accountOrSaveChangedFailure, localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface RewardMailServices
  extends Pick<MovementProjections, 'movementCommitVersion' | 'raiseMovementCommitVersion'>,
    Pick<SharedServices, 'save' | 'mailbox' | 'requestContext'> {
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
}

/** Returns the function that stores reward mails that the server sends without being asked. */
export const createRewardMailReceiver =
  (
    services: Pick<RewardMailServices, 'save' | 'mailbox' | 'raiseMovementCommitVersion'> & {
      readonly authorityStatus: () => Pick<AuthorityStatus, 'phase'>;
    },
  ) =>
  (payload: unknown): void => {
    const push = fieldsOf(payload);
    // Until the save agrees with the server, these mails are left out: the next list contains them.
    if (services.authorityStatus().phase !== 'READY' || !('mails' in push)) return;
    try {
      const db = services.save.getGameStateDb();
      projectRewardMails(db, push.mails, rewardMailSender(db));
      services.raiseMovementCommitVersion();
      services.mailbox.notifyEmailAdded();
    } catch (error) {
      console.warn('[reward-mail] live mail projection unavailable', error);
    }
  };

export const createRewardMailHandlers = (services: RewardMailServices) => {
  const { save, v1Caller, requestContext } = services;
  return {
    'v1:reward-mail-list': async () => {
      const context = requestContext.capture();
      const version = services.movementCommitVersion();
      const result = await v1Caller.get('rewardMailList');
      if (!result.ok) return result;
      if (!requestContext.isCurrent(context)) return accountOrSaveChangedFailure();
      // If the save has changed since the request, the player may have claimed a mail of this list. So the list isn't stored.
      if (services.movementCommitVersion() !== version) return result;
      try {
        const db = save.getGameStateDb();
        projectRewardMails(db, result.data.mails, rewardMailSender(db));
        services.raiseMovementCommitVersion();
        services.mailbox.notifyEmailAdded();
        return result;
      } catch (error) {
        console.error('[reward-mail] the list was not stored', error);
        return localFailure('LOCAL_PROJECTION_FAILED', true);
      }
    },
    // The mail and its miles are in the save before the answer comes back.
    'v1:reward-mail-claim': async (campaign_id) =>
      isServerMailId(campaign_id)
        ? v1Caller.mutate('rewardMailClaim', { campaign_id }, `reward-mail:${campaign_id}`)
        : { ...localFailure('INVALID_REQUEST', false), status: 400 },
  } satisfies Partial<PageCallHandlers>;
};
