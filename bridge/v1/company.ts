/**
 * Calls for the company's money, hub and office, the player's journeys, other companies, rewards by mail, and the account itself.
 */
import type { ServerRequest } from '../../rules/records/server/calls.ts';
import type { PlannedStep } from '../../rules/records/server/stepsAfterAnswer.ts';
import { anything, nullable, number, oneOf, optional, record, recordList, text } from '../checks.ts';
import { answersWith, noArguments, request, takesArguments, type UncheckedArgument } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

type Loyalties = ServerRequest<'POST /v1/economy/settle-week'>['loyalties'];

/** A value that differs between the save and the server. */
export interface SaveServerDifference<Value> {
  readonly local: Value;
  readonly server: Value;
}

export interface CompanyReconcilePlan {
  readonly hub: SaveServerDifference<string | null> | null;
  readonly office: SaveServerDifference<number> | null;
  readonly trainingManual: SaveServerDifference<number> | null;
  readonly hubTransferUsed: SaveServerDifference<number> | null;
  readonly items: readonly (SaveServerDifference<number> & { readonly item_id: string })[];
}

const takesAmount = takesArguments<[amount: number]>(number);

export const companyApiMembers = {
  loanBorrow: request('v1:loan-borrow', takesAmount, serverAnswer<'POST /v1/economy/loan/borrow'>()),
  loanRepay: request('v1:loan-repay', takesAmount, serverAnswer<'POST /v1/economy/loan/repay'>()),
  settleWeek: request(
    'v1:settle-week',
    takesArguments<[loyalties: Loyalties]>(recordList),
    serverAnswer<'POST /v1/economy/settle-week'>(),
    (loyalties?: Loyalties | null) => [loyalties ?? []],
  ),
  companyState: request('v1:company-state', noArguments, serverAnswer<'GET /v1/company'>()),
  /** Returns where save and server differ, and changes nothing. */
  companyReconcilePlan: request(
    'v1:company-reconcile-plan',
    noArguments,
    answersWith<{ readonly ok: true; readonly plan: CompanyReconcilePlan } | { readonly ok: false; readonly code: string }>(),
  ),
  hubDesignate: request('v1:hub-designate', takesArguments<[icao: string]>(text), serverAnswer<'POST /v1/hubs/designate'>()),
  officeUpgrade: request('v1:office-upgrade', noArguments, serverAnswer<'POST /v1/office/upgrade'>()),
  /**
   * Moves the player to another airport, together with the aircraft if one is given. `next` is what the player wants to do after
   * the journey.
   */
  travel: request(
    'v1:travel',
    takesArguments<[fromIcao: string, toIcao: string, aircraftLocalId: number | null, next?: PlannedStep]>(
      text,
      text,
      nullable(number),
      optional(nullable(record)),
    ),
    serverAnswer<'POST /v1/operations/travel'>(),
    (fromIcao: string, toIcao: string, aircraftLocalId?: number | null, next?: PlannedStep) => [
      fromIcao,
      toIcao,
      aircraftLocalId ?? null,
      next,
    ],
  ),

  /** Returns up to twenty players whose hub is this airport, in the order of their ids, beginning after `afterUserId`. */
  communityHubUsers: request(
    'v1:community-hub-users',
    takesArguments<[icao: UncheckedArgument<string>, afterUserId: UncheckedArgument<number>]>(anything, anything),
    serverAnswer<'GET /v1/community/hubs/users'>(),
    (icao: string, afterUserId = 0) => [icao, afterUserId],
  ),
  communityPopularHubs: request('v1:community-popular-hubs', noArguments, serverAnswer<'GET /v1/community/hubs/popular'>()),
  rewardMailList: request('v1:reward-mail-list', noArguments, serverAnswer<'GET /v1/reward-mails'>()),
  rewardMailClaim: request(
    'v1:reward-mail-claim',
    takesArguments<[campaignId: UncheckedArgument<string>]>(anything),
    serverAnswer<'POST /v1/reward-mails/claim'>(),
  ),
  feedbackSubmit: request(
    'v1:feedback-submit',
    takesArguments<[type: string, content: string]>(text, text),
    serverAnswer<'POST /v1/feedback'>(),
  ),
  airportReport: request(
    'v1:airport-report',
    takesArguments<[airportIcao: UncheckedArgument<string>, reason: ServerRequest<'POST /v1/airports/reports'>['reason']]>(
      anything,
      oneOf('AIRPORT_NOT_FOUND', 'NO_RUNWAY', 'NO_APPROACH'),
    ),
    serverAnswer<'POST /v1/airports/reports'>(),
  ),

  /** Changes the player's or the company's name. The company pays for each change. */
  accountRename: request(
    'v1:account-rename',
    takesArguments<[input: ServerRequest<'POST /v1/account/rename'>]>(record),
    serverAnswer<'POST /v1/account/rename'>(),
  ),
  accountResetGame: request('v1:account-reset-game', noArguments, serverAnswer<'POST /v1/account/reset-game'>()),
  /** Founds the company on the server, after it has been founded in the save. */
  accountNewGame: request('v1:account-new-game', noArguments, serverAnswer<'POST /v1/account/new-game'>()),
  importEconomy: request('v1:import-economy', noArguments, serverAnswer<'POST /v1/migration/import-economy'>()),
  importState: request('v1:import-state', noArguments, serverAnswer<'POST /v1/migration/import-state'>()),
} as const;
