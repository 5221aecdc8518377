/**
 * Calls for the company's money, hub and office, the player's journeys, other companies, rewards by mail, and the account itself.
 */
import type { ServerRequest } from '../../rules/records/server/calls.ts';
import type { PlannedStep } from '../../rules/records/server/stepsAfterAnswer.ts';
import { absentOr, anyObject, anything, listOf, nullOr, number, oneOf, text } from '../../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  requestChannel,
  type UncheckedArgument,
} from '../channelDeclarations.ts';
import { declareServerAnswerType } from './declareServerAnswerType.ts';

type Loyalties = ServerRequest<'POST /v1/economy/settle-week'>['loyalties'];

/** A value that differs between the save and the server. */
export interface SaveServerDifference<Value> {
  readonly local: Value;
  readonly server: Value;
}

export interface CompanyDifferencesFromServer {
  readonly hub: SaveServerDifference<string | null> | null;
  readonly office: SaveServerDifference<number> | null;
  readonly trainingManual: SaveServerDifference<number> | null;
  readonly hubTransferUsed: SaveServerDifference<number> | null;
  readonly items: readonly (SaveServerDifference<number> & { readonly item_id: string })[];
}

const takesAmount = declareArguments<[amount: number]>(number);

export const companyApiMembers = {
  loanBorrow: requestChannel('v1:loan-borrow', takesAmount, declareServerAnswerType<'POST /v1/economy/loan/borrow'>()),
  loanRepay: requestChannel('v1:loan-repay', takesAmount, declareServerAnswerType<'POST /v1/economy/loan/repay'>()),
  settleWeek: requestChannel(
    'v1:settle-week',
    declareArguments<[loyalties: Loyalties]>(listOf(anyObject)),
    declareServerAnswerType<'POST /v1/economy/settle-week'>(),
    (loyalties?: Loyalties | null) => [loyalties ?? []],
  ),
  companyState: requestChannel('v1:company-state', noArguments, declareServerAnswerType<'GET /v1/company'>()),
  /** Returns where save and server differ, and changes nothing. */
  companyReconcilePlan: requestChannel(
    'v1:company-reconcile-plan',
    noArguments,
    declareAnswerType<
      { readonly ok: true; readonly plan: CompanyDifferencesFromServer } | { readonly ok: false; readonly code: string }
    >(),
  ),
  hubDesignate: requestChannel(
    'v1:hub-designate',
    declareArguments<[icao: string]>(text),
    declareServerAnswerType<'POST /v1/hubs/designate'>(),
  ),
  officeUpgrade: requestChannel('v1:office-upgrade', noArguments, declareServerAnswerType<'POST /v1/office/upgrade'>()),
  /**
   * Moves the player to another airport, together with the aircraft if one is given. `next` is what the player wants to do after
   * the journey.
   */
  travel: requestChannel(
    'v1:travel',
    declareArguments<[fromIcao: string, toIcao: string, aircraftLocalId: number | null, next?: PlannedStep]>(
      text,
      text,
      nullOr(number),
      absentOr(nullOr(anyObject)),
    ),
    declareServerAnswerType<'POST /v1/operations/travel'>(),
    (fromIcao: string, toIcao: string, aircraftLocalId?: number | null, next?: PlannedStep) => [
      fromIcao,
      toIcao,
      aircraftLocalId ?? null,
      next,
    ],
  ),

  /** Returns up to twenty players whose hub is this airport, in the order of their ids, beginning after `afterUserId`. */
  communityHubUsers: requestChannel(
    'v1:community-hub-users',
    declareArguments<[icao: UncheckedArgument<string>, afterUserId: UncheckedArgument<number>]>(anything, anything),
    declareServerAnswerType<'GET /v1/community/hubs/users'>(),
    (icao: string, afterUserId = 0) => [icao, afterUserId],
  ),
  communityPopularHubs: requestChannel(
    'v1:community-popular-hubs',
    noArguments,
    declareServerAnswerType<'GET /v1/community/hubs/popular'>(),
  ),
  rewardMailList: requestChannel('v1:reward-mail-list', noArguments, declareServerAnswerType<'GET /v1/reward-mails'>()),
  rewardMailClaim: requestChannel(
    'v1:reward-mail-claim',
    declareArguments<[campaignId: UncheckedArgument<string>]>(anything),
    declareServerAnswerType<'POST /v1/reward-mails/claim'>(),
  ),
  feedbackSubmit: requestChannel(
    'v1:feedback-submit',
    declareArguments<[type: string, content: string]>(text, text),
    declareServerAnswerType<'POST /v1/feedback'>(),
  ),
  airportReport: requestChannel(
    'v1:airport-report',
    declareArguments<[airportIcao: UncheckedArgument<string>, reason: ServerRequest<'POST /v1/airports/reports'>['reason']]>(
      anything,
      oneOf('AIRPORT_NOT_FOUND', 'NO_RUNWAY', 'NO_APPROACH'),
    ),
    declareServerAnswerType<'POST /v1/airports/reports'>(),
  ),

  /** Changes the player's or the company's name. The company pays for each change. */
  accountRename: requestChannel(
    'v1:account-rename',
    declareArguments<[input: ServerRequest<'POST /v1/account/rename'>]>(anyObject),
    declareServerAnswerType<'POST /v1/account/rename'>(),
  ),
  accountResetGame: requestChannel(
    'v1:account-reset-game',
    noArguments,
    declareServerAnswerType<'POST /v1/account/reset-game'>(),
  ),
  /** Founds the company on the server, after it has been founded in the save. */
  accountNewGame: requestChannel('v1:account-new-game', noArguments, declareServerAnswerType<'POST /v1/account/new-game'>()),
  importEconomy: requestChannel('v1:import-economy', noArguments, declareServerAnswerType<'POST /v1/migration/import-economy'>()),
  importState: requestChannel('v1:import-state', noArguments, declareServerAnswerType<'POST /v1/migration/import-state'>()),
} as const;
