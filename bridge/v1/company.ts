/**
 * Calls for the company's money, hub and office, the player's journeys, other companies, rewards by mail, and the account itself.
 */
import type { ServerRequest } from '../../rules/records/server/calls.ts';
import type { PlannedStep } from '../../rules/records/server/nextSteps.ts';
import { anything, nullable, number, oneOf, optional, record, records, text } from '../checks.ts';
import { answers, none, request, takes, type Unjudged } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

type Loyalties = ServerRequest<'POST /v1/economy/settle-week'>['loyalties'];

/** A value that differs between the save and the server. */
export interface Difference<Value> {
  readonly local: Value;
  readonly server: Value;
}

export interface CompanyReconcilePlan {
  readonly hub: Difference<string | null> | null;
  readonly office: Difference<number> | null;
  readonly trainingManual: Difference<number> | null;
  readonly hubTransferUsed: Difference<number> | null;
  readonly items: readonly (Difference<number> & { readonly item_id: string })[];
}

const takesAmount = takes<[amount: number]>(number);

export const companyMembers = {
  loanBorrow: request('v1:loan-borrow', takesAmount, serverAnswer<'POST /v1/economy/loan/borrow'>()),
  loanRepay: request('v1:loan-repay', takesAmount, serverAnswer<'POST /v1/economy/loan/repay'>()),
  settleWeek: request(
    'v1:settle-week',
    takes<[loyalties: Loyalties]>(records),
    serverAnswer<'POST /v1/economy/settle-week'>(),
    (loyalties?: Loyalties | null) => [loyalties ?? []],
  ),
  companyState: request('v1:company-state', none, serverAnswer<'GET /v1/company'>()),
  /** Returns where save and server differ, and changes nothing. */
  companyReconcilePlan: request(
    'v1:company-reconcile-plan',
    none,
    answers<{ readonly ok: true; readonly plan: CompanyReconcilePlan } | { readonly ok: false; readonly code: string }>(),
  ),
  hubDesignate: request('v1:hub-designate', takes<[icao: string]>(text), serverAnswer<'POST /v1/hubs/designate'>()),
  officeUpgrade: request('v1:office-upgrade', none, serverAnswer<'POST /v1/office/upgrade'>()),
  /**
   * Moves the player to another airport, together with the aircraft if one is given. `next` is what the player wants to do after
   * the journey.
   */
  travel: request(
    'v1:travel',
    takes<[fromIcao: string, toIcao: string, aircraftLocalId: number | null, next?: PlannedStep]>(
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
    takes<[icao: Unjudged<string>, afterUserId: Unjudged<number>]>(anything, anything),
    serverAnswer<'GET /v1/community/hubs/users'>(),
    (icao: string, afterUserId = 0) => [icao, afterUserId],
  ),
  communityPopularHubs: request('v1:community-popular-hubs', none, serverAnswer<'GET /v1/community/hubs/popular'>()),
  rewardMailList: request('v1:reward-mail-list', none, serverAnswer<'GET /v1/reward-mails'>()),
  rewardMailClaim: request(
    'v1:reward-mail-claim',
    takes<[campaignId: Unjudged<string>]>(anything),
    serverAnswer<'POST /v1/reward-mails/claim'>(),
  ),
  feedbackSubmit: request(
    'v1:feedback-submit',
    takes<[type: string, content: string]>(text, text),
    serverAnswer<'POST /v1/feedback'>(),
  ),
  airportReport: request(
    'v1:airport-report',
    takes<[airportIcao: Unjudged<string>, reason: ServerRequest<'POST /v1/airports/reports'>['reason']]>(
      anything,
      oneOf('AIRPORT_NOT_FOUND', 'NO_RUNWAY', 'NO_APPROACH'),
    ),
    serverAnswer<'POST /v1/airports/reports'>(),
  ),

  /** Changes the player's or the company's name. The company pays for each change. */
  accountRename: request(
    'v1:account-rename',
    takes<[input: ServerRequest<'POST /v1/account/rename'>]>(record),
    serverAnswer<'POST /v1/account/rename'>(),
  ),
  accountResetGame: request('v1:account-reset-game', none, serverAnswer<'POST /v1/account/reset-game'>()),
  /** Founds the company on the server, after it has been founded in the save. */
  accountNewGame: request('v1:account-new-game', none, serverAnswer<'POST /v1/account/new-game'>()),
  importEconomy: request('v1:import-economy', none, serverAnswer<'POST /v1/migration/import-economy'>()),
  importState: request('v1:import-state', none, serverAnswer<'POST /v1/migration/import-state'>()),
} as const;
