/** The calls to the game server by name. Nobody else names a path. */
import type { ServerCallName, ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';

type PathOf<Method extends 'GET' | 'POST', Name = ServerCallName> = Name extends `${Method} ${infer Path}` ? Path : never;

/** Reads. */
export const V1_ENDPOINTS = {
  statePing: '/v1/state/ping',
  airportExclusions: '/v1/airports/exclusions',
  stateSync: '/v1/state/sync',
  rewardMailList: '/v1/reward-mails',
  employeeList: '/v1/employees',
  employeeEnhancementQuote: '/v1/employees/enhancement-quote',
  employeePendingContracts: '/v1/employees/pending-contracts',
  aiMissionList: '/v1/ai-missions',
  companyState: '/v1/company',
  communityHubUsers: '/v1/community/hubs/users',
  communityPopularHubs: '/v1/community/hubs/popular',
  shopState: '/v1/shop',
  marketUsedList: '/v1/market/used',
  competitiveContractsList: '/v1/competitive-contracts',
  competitiveActiveClaim: '/v1/competitive-contracts/active-claim',
} as const satisfies Readonly<Record<string, PathOf<'GET'>>>;

/** Questions with a body. Asking twice does no harm, so they carry no request id. */
export const V1_QUERIES = {
  checkRideOffer: '/v1/missions/check-ride/offer',
  aiMissionResume: '/v1/ai-missions/resume',
  aiCommitProgress: '/v1/ai-missions/commit-progress',
} as const satisfies Readonly<Record<string, PathOf<'POST'>>>;

/** Everything that changes the company. */
export const V1_MUTATIONS = {
  accountRename: '/v1/account/rename',
  resetGame: '/v1/account/reset-game',
  newGame: '/v1/account/new-game',

  missionSignOffers: '/v1/missions/sign-offers',
  missionLeaseBind: '/v1/missions/lease-bind',
  missionLeaseAbandon: '/v1/missions/lease-abandon',
  missionCrash: '/v1/missions/fail',
  missionConsumeItems: '/v1/missions/consume-items',
  missionPrepareComplete: '/v1/missions/prepare-complete',
  missionComplete: '/v1/missions/complete',
  missionMaintenanceComplete: '/v1/missions/maintenance-complete',

  loanBorrow: '/v1/economy/loan/borrow',
  loanRepay: '/v1/economy/loan/repay',
  settleWeek: '/v1/economy/settle-week',

  importEconomy: '/v1/migration/import-economy',
  importAircraft: '/v1/migration/import-aircraft',
  importEmployees: '/v1/migration/import-employees',
  importState: '/v1/migration/import-state',

  purchaseAircraft: '/v1/aircraft/purchase',
  sellAircraft: '/v1/aircraft/sell',
  leaseAircraft: '/v1/aircraft/lease',
  returnLeasedAircraft: '/v1/aircraft/return-lease',
  renewLeasedAircraft: '/v1/aircraft/renew-lease',
  marketUsedPurchase: '/v1/market/used/purchase',
  shopBuy: '/v1/shop/buy',
  inventorySell: '/v1/inventory/sell',
  inventorySellAll: '/v1/inventory/sell-all',

  aiMissionStart: '/v1/ai-missions/start',
  aiMissionCancel: '/v1/ai-missions/cancel',
  aiMissionCollect: '/v1/ai-missions/collect',
  aiMissionReturnHub: '/v1/ai-missions/return-hub',

  gachaRoll: '/v1/gacha/roll',
  enhanceEmployee: '/v1/employees/enhance',
  employeeFire: '/v1/employees/fire',
  employeeAssign: '/v1/employees/assign',
  employeeAssignBatch: '/v1/employees/assign-batch',
  convertCard: '/v1/employees/convert-card',
  convertAllCards: '/v1/employees/convert-all-cards',
  promoteManual: '/v1/employees/promote-manual',
  rerollSkill: '/v1/employees/reroll-skill',
  hireContract: '/v1/employees/hire-contract',
  employeeBonus: '/v1/operations/employee-bonus',

  hubDesignate: '/v1/hubs/designate',
  officeUpgrade: '/v1/office/upgrade',

  relocateAircraft: '/v1/operations/relocate',
  transitArrive: '/v1/operations/transit/arrive',
  travel: '/v1/operations/travel',
  craftAircraft: '/v1/operations/craft',
  craftGrade: '/v1/operations/craft/grade',
  checkRidePay: '/v1/operations/check-ride/pay',
  checkRideGrant: '/v1/operations/check-ride/grant',

  maintenanceStart: '/v1/maintenance/start',
  maintenanceComplete: '/v1/maintenance/complete',
  maintenanceCancel: '/v1/maintenance/cancel',

  airportReport: '/v1/airports/reports',
  feedbackSubmit: '/v1/feedback',
  rewardMailClaim: '/v1/reward-mails/claim',
} as const satisfies Readonly<Record<string, PathOf<'POST'>>>;

export type EndpointName = keyof typeof V1_ENDPOINTS;
export type QueryName = keyof typeof V1_QUERIES;
export type MutationName = keyof typeof V1_MUTATIONS;

interface CallNames {
  readonly endpoint: { readonly [Name in EndpointName]: `GET ${(typeof V1_ENDPOINTS)[Name]}` };
  readonly query: { readonly [Name in QueryName]: `POST ${(typeof V1_QUERIES)[Name]}` };
  readonly mutation: { readonly [Name in MutationName]: `POST ${(typeof V1_MUTATIONS)[Name]}` };
}

export type EndpointQuery<Name extends EndpointName> = ServerRequest<CallNames['endpoint'][Name]>;
export type EndpointData<Name extends EndpointName> = ServerReplyData<CallNames['endpoint'][Name]>;
export type QueryBody<Name extends QueryName> = ServerRequest<CallNames['query'][Name]>;
export type QueryData<Name extends QueryName> = ServerReplyData<CallNames['query'][Name]>;
export type MutationBody<Name extends MutationName> = ServerRequest<CallNames['mutation'][Name]>;
export type MutationData<Name extends MutationName> = ServerReplyData<CallNames['mutation'][Name]>;

export type ContractAction = 'claim' | 'start' | 'abandon';
type ContractCall<Action extends ContractAction> = `POST /v1/competitive-contracts/{contract_id}/${Action}`;
export type ContractData<Action extends ContractAction> = ServerReplyData<ContractCall<Action>>;

export const contractPath = (contractId: string, action: ContractAction): string =>
  `/v1/competitive-contracts/${contractId}/${action}`;

/** Null for every other path. */
export const contractActionOf = (path: string): ContractAction | null =>
  (/^\/v1\/competitive-contracts\/[^/]+\/(claim|start|abandon)$/.exec(path)?.[1] as ContractAction | undefined) ?? null;

const crewRosterPaths: readonly string[] = [
  V1_MUTATIONS.employeeAssign,
  V1_MUTATIONS.employeeAssignBatch,
  V1_MUTATIONS.employeeFire,
  V1_MUTATIONS.sellAircraft,
  V1_MUTATIONS.returnLeasedAircraft,
];

/** Whether the call decides who flies which aircraft. */
export const isCrewRosterMutationPath = (path: string): boolean => crewRosterPaths.includes(path);

const repeatablePaths: readonly string[] = [
  V1_MUTATIONS.loanBorrow,
  V1_MUTATIONS.loanRepay,
  V1_MUTATIONS.travel,
  V1_MUTATIONS.craftAircraft,
  V1_MUTATIONS.hubDesignate,
  V1_MUTATIONS.officeUpgrade,
  V1_MUTATIONS.employeeBonus,
  V1_MUTATIONS.convertCard,
  V1_MUTATIONS.convertAllCards,
  V1_MUTATIONS.shopBuy,
  V1_MUTATIONS.inventorySell,
  V1_MUTATIONS.inventorySellAll,
];

/** Whether the player may well want the very same again: another piece, or the journey that he made last week. */
export const isRepeatableMutationPath = (path: string): boolean => repeatablePaths.includes(path);

const knownPaths: ReadonlySet<string> = new Set(
  [V1_ENDPOINTS, V1_QUERIES, V1_MUTATIONS].flatMap((table) => Object.values(table)),
);

/** The path as reports may name it: without ids. */
export const safeDiagnosticOperation = (path: string): string => (knownPaths.has(path) ? path : '/v1/other');
