/** Names the calls to the game server, so that their callers need no paths. */
import type { ServerCallName, ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { findCompanyChangingCall, type MutationName, V1_MUTATIONS } from './changes.ts';

export { type MutationName, V1_MUTATIONS };

type PathOf<Method extends 'GET' | 'POST', Name = ServerCallName> = Name extends `${Method} ${infer Path}` ? Path : never;

/** The calls that only read. */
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

/** Calls that have a body, but need no request id, because it does no harm to send them twice. */
export const V1_QUERIES = {
  checkRideOffer: '/v1/missions/check-ride/offer',
  aiMissionResume: '/v1/ai-missions/resume',
  aiCommitProgress: '/v1/ai-missions/commit-progress',
} as const satisfies Readonly<Record<string, PathOf<'POST'>>>;

export type EndpointName = keyof typeof V1_ENDPOINTS;
export type QueryName = keyof typeof V1_QUERIES;

interface CallNames {
  readonly endpoint: { readonly [Name in EndpointName]: `GET ${(typeof V1_ENDPOINTS)[Name]}` };
  readonly query: { readonly [Name in QueryName]: `POST ${(typeof V1_QUERIES)[Name]}` };
  readonly mutation: { readonly [Name in MutationName]: `POST ${(typeof V1_MUTATIONS)[Name]}` };
}

export type EndpointQueryParameters<Name extends EndpointName> = ServerRequest<CallNames['endpoint'][Name]>;
export type EndpointReplyData<Name extends EndpointName> = ServerReplyData<CallNames['endpoint'][Name]>;
export type QueryBody<Name extends QueryName> = ServerRequest<CallNames['query'][Name]>;
export type QueryReplyData<Name extends QueryName> = ServerReplyData<CallNames['query'][Name]>;
export type MutationBody<Name extends MutationName> = ServerRequest<CallNames['mutation'][Name]>;
export type MutationReplyData<Name extends MutationName> = ServerReplyData<CallNames['mutation'][Name]>;

export type CompetitiveContractAction = 'claim' | 'start' | 'abandon';
type ContractCall<Action extends CompetitiveContractAction> = `POST /v1/competitive-contracts/{contract_id}/${Action}`;
export type CompetitiveContractReplyData<Action extends CompetitiveContractAction> = ServerReplyData<ContractCall<Action>>;

export const competitiveContractPath = (contractId: string, action: CompetitiveContractAction): string =>
  `/v1/competitive-contracts/${contractId}/${action}`;

/** Returns null for every path that isn't about a competitive contract. */
export const readCompetitiveContractActionFromPath = (path: string): CompetitiveContractAction | null =>
  (/^\/v1\/competitive-contracts\/[^/]+\/(claim|start|abandon)$/.exec(path)?.[1] as CompetitiveContractAction | undefined) ??
  null;

/** Whether the call decides who flies which aircraft. */
export const isCrewRosterMutationPath = (path: string): boolean => findCompanyChangingCall(path)?.crews === 'seats';

const knownPaths: ReadonlySet<string> = new Set(
  [V1_ENDPOINTS, V1_QUERIES, V1_MUTATIONS].flatMap((table) => Object.values(table)),
);

/** Returns the path for use in reports, which must not contain ids. A path with an id becomes "/v1/other". */
export const safeDiagnosticOperation = (path: string): string => (knownPaths.has(path) ? path : '/v1/other');
