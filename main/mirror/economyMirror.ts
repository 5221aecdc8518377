/** Writes money and progress from the server into the save. A late reply never replaces newer values. */
import type { Database } from 'better-sqlite3';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import type { ServerEconomy } from '../../rules/records/server/company.ts';
import { economy as wholeEconomy } from '../../rules/records/server/companyShapes.ts';
import { fits } from '../../rules/valueShapes.ts';
import type { RequestContext, RequestContextService } from '../accountAndSaveOfRequest.ts';
import { logOpTs } from '../diagnostics/operationTimestampsAndDurations.ts';
import { applyMirrorUserStatus } from '../save/writeRowsWithPermittedColumns.ts';
import { localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';

export const toUserStatusFields = (economy: ServerEconomy) =>
  ({
    balance: economy.balance,
    special_currency: economy.special_currency,
    loan_amount: economy.loan_amount,
    xp: economy.xp,
    level: economy.level,
    reputation: economy.reputation,
    flight_seconds_accumulator: economy.flight_seconds_acc,
    // The column can't be null.
    last_interest_date: economy.last_settled_at ?? '',
    settlement_cycle_started_at: economy.cycle_started_at,
    next_settlement_at: economy.next_settlement_at,
  }) satisfies Partial<UserStatusRow>;

type EconomyOutcome = 'applied' | 'stale' | 'failed';

export interface EconomyMirror {
  /**
   * Writes money and progress into the save, unless the save has newer values. Never throws. After a change, `replyMirror.ts` has
   * usually written them already. Writing them again does no harm, and tells the caller whether the save has them.
   */
  applyEconomyMirrorOutcome(economy: ServerEconomy): EconomyOutcome;
  applyEconomyMirror(economy: ServerEconomy): boolean;
  /**
   * To be called before the server's whole state is written. Otherwise a company that was founded again on another computer would
   * be ignored, because its economy has a lower version.
   */
  forgetEconomyVersion(): void;
}

export const createEconomyMirror = (
  save: { readonly getGameStateDb: () => Database },
  requestContext: Pick<RequestContextService, 'current' | 'isCurrent'>,
): EconomyMirror => {
  let applied: { readonly version: number; readonly context: RequestContext } | null = null;

  const applyEconomyMirrorOutcome = (economy: ServerEconomy): EconomyOutcome => {
    // The versions of different accounts or saves can't be compared.
    if (applied && !requestContext.isCurrent(applied.context)) applied = null;
    if (applied && economy.version < applied.version) {
      // The outcome "stale" is logged, because it makes `writeReplyIntoSave` fail, and then nothing of the reply is stored.
      logOpTs('economyMirror:stale', { received: economy.version, applied: applied.version });
      return 'stale';
    }
    try {
      // A missing value would be stored as null, and the player would have no money. Only `version` is allowed to be missing. In
      // that case, the economy is always applied.
      if (!fits(wholeEconomy, { ...economy, version: 0 })) throw new Error('ECONOMY_RESPONSE_INVALID');
      applyMirrorUserStatus(save.getGameStateDb(), toUserStatusFields(economy));
      if (Number.isFinite(economy.version)) applied = { version: economy.version, context: requestContext.current() };
      return 'applied';
    } catch (error) {
      console.error('[economy:mirror] The server has booked it, but the save could not be written:', error);
      return 'failed';
    }
  };
  return {
    applyEconomyMirrorOutcome,
    applyEconomyMirror: (economy) => applyEconomyMirrorOutcome(economy) === 'applied',
    forgetEconomyVersion: () => {
      applied = null;
    },
  };
};

/** Returns a failure that isn't retried: the server has booked the change, and its next full state corrects the save. */
export const localMirrorFailure = (requestId?: string): V1Failure => ({
  ...localFailure('LOCAL_MIRROR_WRITE_FAILED', false, 'SERVER_COMMITTED_LOCAL_MIRROR_FAILED'),
  ...(requestId !== undefined && { requestId }),
});
