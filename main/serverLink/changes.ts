/**
 * Lists every call that changes the company, with the way in which each is repeated, written into the save, and entered in the
 * ledger.
 */
import type { RepeatedCall } from '../../bridge/v1/lateAnswers.ts';
import type { ServerCallName } from '../../rules/records/server/calls.ts';
import { paymentReaders as cash, type PaymentReader } from '../save/ledger/paymentsInServerReplies.ts';

type PostPath<Name = ServerCallName> = Name extends `POST ${infer Path}` ? Path : never;

/**
 * Who repeats the request if its answer got lost. "late": the main process, by itself. "operation": `pendingQueue.ts`, for what
 * must not be lost, such as a flight's pay. "mover": the code that moves aircraft. "caller": the code that sent the request.
 * "owner": like "caller", but that code also removes the request from the request journal, once it has used the answer.
 */
type AsksAgain<Path extends PostPath = PostPath> = `POST ${Path}` extends RepeatedCall
  ? 'late'
  : 'operation' | 'owner' | 'mover' | 'caller';

/** "seats": the change decides who flies which aircraft. "take-off": a crew takes off, which has to wait for "seats" changes. */
type Crews = 'seats' | 'take-off' | null;

/**
 * How the reply gets into the save. "named": it is written if it contains company data. "acquires": like "named", but the reply
 * brings a new aircraft. "always": it is written in any case. "caller": the code that sent the request writes it. "replaces":
 * like "caller", and the request is sent even if the save still lacks an earlier reply.
 */
type SaveWork = 'named' | 'acquires' | 'always' | 'caller' | 'replaces';

/** Marks calls that move a person or the hub. They must be sent in the order of the clicks, since the last click decides. */
type Place = 'the last one counts';

type Row<Path extends PostPath = PostPath> = readonly [
  path: Path,
  asksAgain: AsksAgain<Path>,
  crews: Crews,
  save: SaveWork,
  money: PaymentReader | null,
  place?: Place,
];

/** Each call that changes the company, by name. `replyShapes.ts` says under the same names what the replies must contain. */
// biome-ignore format: a table is read by its columns
const rows = {
  accountRename:              ['/v1/account/rename',                   'late',      null,        'named',    cash.rename],
  resetGame:                  ['/v1/account/reset-game',               'caller',    null,        'replaces', null],
  newGame:                    ['/v1/account/new-game',                 'caller',    null,        'caller',   null],

  missionSignOffers:          ['/v1/missions/sign-offers',             'caller',    null,        'named',    null],
  missionLeaseBind:           ['/v1/missions/lease-bind',              'operation', null,        'named',    null],
  missionLeaseAbandon:        ['/v1/missions/lease-abandon',           'operation', null,        'named',    null],
  missionCrash:               ['/v1/missions/fail',                    'operation', null,        'named',    null],
  missionConsumeItems:        ['/v1/missions/consume-items',           'operation', null,        'named',    null],
  missionPrepareComplete:     ['/v1/missions/prepare-complete',        'operation', null,        'named',    null],
  missionComplete:            ['/v1/missions/complete',                'operation', null,        'named',    cash.flight],
  missionMaintenanceComplete: ['/v1/missions/maintenance-complete',    'operation', null,        'named',    null],

  loanBorrow:                 ['/v1/economy/loan/borrow',              'late',      null,        'named',    cash.loanTaken],
  loanRepay:                  ['/v1/economy/loan/repay',               'late',      null,        'named',    cash.loanRepaid],
  settleWeek:                 ['/v1/economy/settle-week',              'late',      null,        'named',    cash.week],

  importEconomy:              ['/v1/migration/import-economy',         'caller',    null,        'replaces', null],
  importAircraft:             ['/v1/migration/import-aircraft',        'caller',    null,        'replaces', null],
  importEmployees:            ['/v1/migration/import-employees',       'owner',     null,        'replaces', null],
  importState:                ['/v1/migration/import-state',           'caller',    null,        'replaces', null],

  purchaseAircraft:           ['/v1/aircraft/purchase',                'late',      null,        'acquires', cash.newAircraft],
  sellAircraft:               ['/v1/aircraft/sell',                    'late',      'seats',     'named',    cash.aircraftSold],
  leaseAircraft:              ['/v1/aircraft/lease',                   'late',      null,        'acquires', cash.lease],
  returnLeasedAircraft:       ['/v1/aircraft/return-lease',            'late',      'seats',     'always',   null],
  renewLeasedAircraft:        ['/v1/aircraft/renew-lease',             'late',      null,        'named',    null],
  marketUsedPurchase:         ['/v1/market/used/purchase',             'operation', null,        'acquires', cash.usedAircraft],
  shopBuy:                    ['/v1/shop/buy',                         'late',      null,        'named',    cash.itemBought],
  inventorySell:              ['/v1/inventory/sell',                   'late',      null,        'named',    cash.itemsSold],
  inventorySellAll:           ['/v1/inventory/sell-all',               'late',      null,        'named',    cash.itemsSold],

  aiMissionStart:             ['/v1/ai-missions/start',                'caller',    'take-off',  'always',   null],
  aiMissionCancel:            ['/v1/ai-missions/cancel',               'late',      null,        'always',   null],
  aiMissionCollect:           ['/v1/ai-missions/collect',              'caller',    null,        'named',    cash.crewFlight],
  aiMissionReturnHub:         ['/v1/ai-missions/return-hub',           'late',      null,        'named',    null],

  gachaRoll:                  ['/v1/gacha/roll',                       'late',      null,        'named',    null],
  hireContract:               ['/v1/employees/hire-contract',          'late',      null,        'named',    cash.hired],
  enhanceEmployee:            ['/v1/employees/enhance',                'late',      null,        'named',    cash.promotion],
  promoteManual:              ['/v1/employees/promote-manual',         'late',      null,        'named',    cash.promotionByManuals],
  rerollSkill:                ['/v1/employees/reroll-skill',           'late',      null,        'named',    cash.skill],
  convertCard:                ['/v1/employees/convert-card',           'late',      null,        'named',    null],
  convertAllCards:            ['/v1/employees/convert-all-cards',      'late',      null,        'named',    null],
  employeeBonus:              ['/v1/operations/employee-bonus',        'late',      null,        'named',    cash.bonus],
  employeeAssign:             ['/v1/employees/assign',                 'late',      'seats',     'named',    cash.employeeMoved, 'the last one counts'],
  employeeAssignBatch:        ['/v1/employees/assign-batch',           'late',      'seats',     'named',    cash.crewsMoved, 'the last one counts'],
  employeeFire:               ['/v1/employees/fire',                   'late',      'seats',     'named',    null],

  hubDesignate:               ['/v1/hubs/designate',                   'late',      null,        'named',    cash.hub, 'the last one counts'],
  officeUpgrade:              ['/v1/office/upgrade',                   'late',      null,        'named',    cash.office],

  relocateAircraft:           ['/v1/operations/relocate',              'mover',     null,        'named',    cash.relocation],
  transitArrive:              ['/v1/operations/transit/arrive',        'owner',     null,        'named',    null],
  travel:                     ['/v1/operations/travel',                'late',      null,        'named',    cash.journey, 'the last one counts'],
  craftAircraft:              ['/v1/operations/craft',                 'late',      null,        'named',    cash.aircraftBuilt],
  craftGrade:                 ['/v1/operations/craft/grade',           'late',      null,        'named',    null],
  checkRidePay:               ['/v1/operations/check-ride/pay',        'late',      null,        'named',    cash.checkRide],
  checkRideGrant:             ['/v1/operations/check-ride/grant',      'operation', null,        'named',    null],

  maintenanceStart:           ['/v1/maintenance/start',                'operation', null,        'named',    cash.maintenance],
  maintenanceComplete:        ['/v1/maintenance/complete',             'owner',     null,        'named',    null],
  maintenanceCancel:          ['/v1/maintenance/cancel',               'operation', null,        'named',    cash.maintenanceRefund],

  airportReport:              ['/v1/airports/reports',                 'caller',    null,        'named',    null],
  feedbackSubmit:             ['/v1/feedback',                         'caller',    null,        'named',    null],
  rewardMailClaim:            ['/v1/reward-mails/claim',               'late',      null,        'named',    null],
} as const satisfies Readonly<Record<string, readonly [PostPath, string, Crews, SaveWork, PaymentReader | null, Place?]>>;

export type MutationName = keyof typeof rows;
type PathOf<Name extends MutationName> = (typeof rows)[Name][0];

// The compiler checks the second column against `RepeatedCall`, the calls whose late answers the page expects.
const checked: { readonly [Name in MutationName]: Row<PathOf<Name>> } = rows;

export interface CompanyChangingCall {
  readonly name: MutationName;
  readonly path: PostPath;
  readonly asksAgain: 'late' | 'operation' | 'owner' | 'mover' | 'caller';
  readonly crews: Crews;
  readonly save: SaveWork;
  readonly money: PaymentReader | null;
  readonly replacesEarlier: boolean;
}

const changes = (Object.entries(checked) as [MutationName, Row][]).map(
  ([name, [path, asksAgain, crews, save, money, place]]): CompanyChangingCall => ({
    name,
    path,
    asksAgain,
    crews,
    save,
    money,
    replacesEarlier: place !== undefined,
  }),
);

export const V1_MUTATIONS = Object.fromEntries(changes.map(({ name, path }) => [name, path])) as {
  readonly [Name in MutationName]: PathOf<Name>;
};

const byPath = new Map<string, CompanyChangingCall>(changes.map((change) => [change.path, change]));

/** Returns the entry of `rows` for a path. There is none for competitive contracts, because their paths contain an id. */
export const findCompanyChangingCall = (path: string): CompanyChangingCall | undefined => byPath.get(path);
