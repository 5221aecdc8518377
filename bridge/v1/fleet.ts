/** Calls with which the page buys, leases, sells, moves, builds and maintains aircraft. */
import { type CraftedAircraftGrade, gradesOfAircraftFromBlueprints } from '../../rules/records/aircraft.ts';
import type { AircraftMaintenanceCalls, MaintenanceQuote } from '../../rules/records/server/aircraftMaintenanceCalls.ts';
import type { ServerMaintenanceSession } from '../../rules/records/server/autonomousCalls.ts';
import type { ServerAircraft, ServerEconomy, ServerEmployeeProgress } from '../../rules/records/server/company.ts';
import type { PlannedStep } from '../../rules/records/server/stepsAfterAnswer.ts';
import { absentOr, anyObject, anything, nullOr, number, oneOf, text } from '../../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  declarePayloadType,
  noArguments,
  pushChannel,
  requestChannel,
  type UncheckedArgument,
} from '../channelDeclarations.ts';
import { declareServerAnswerType } from './declareServerAnswerType.ts';

interface PurchaseOptions {
  readonly pickupIcao: string;
  readonly registration: string;
  readonly discountItemId?: string | null;
}

/**
 * What is reserved before the player confirms a lease: an id for the request, and the aircraft's registration. If the request has
 * to be repeated, it keeps its id, so that the server makes only one lease.
 */
export interface LeaseRequestIdAndRegistration {
  readonly requestId: string;
  readonly registration: string;
}

export interface UsedPurchase {
  /** The id that the aircraft's listing on the used market has in the save. */
  readonly listingId: number;
  readonly aircraftTypeId: string;
  readonly pickupIcao: string;
  readonly lifeRatio: number;
  readonly destinationIcao: string;
  readonly registration: string;
  readonly regCountry: string | null;
}

export interface ReturnedLease {
  readonly eventId: number | null;
  readonly aircraftName: string;
  readonly registration: string;
  readonly requiredFee: number | null;
}

export interface MaintenanceCoupons {
  readonly costItemId: string | null;
  readonly timeItemId: string | null;
}

type MaintenanceCompletion = AircraftMaintenanceCalls['POST /v1/maintenance/complete']['reply'];

export type MaintenanceReconcileAnswer =
  | {
      readonly ok: true;
      readonly plan: MaintenanceReconcilePlan;
      /** Finished maintenance that the page hasn't processed yet. */
      readonly completionReceipts: readonly { readonly localId: number; readonly result: MaintenanceCompletion }[];
      readonly sessions: readonly ServerMaintenanceSession[];
    }
  | { readonly ok: false; readonly code: string };

export interface MaintenanceReconcilePlan {
  readonly shouldEnterMaintenance: readonly { readonly localId: number; readonly sessionId: string }[];
  /** The local ids of aircraft that are in maintenance in the save, but not on the server. */
  readonly shouldLeaveMaintenance: readonly number[];
  /** The ids of maintenance sessions whose time is over. */
  readonly completable: readonly string[];
}

/** The start, end or cancellation of an aircraft's maintenance, if the server confirmed it only after a repeated request. */
export type LateAnswerAboutMaintenance =
  | {
      readonly op: 'START';
      readonly localId: number;
      readonly session: ServerMaintenanceSession;
      readonly quote: MaintenanceQuote;
      readonly economy: ServerEconomy;
    }
  | {
      readonly op: 'COMPLETE';
      readonly localId: number;
      readonly sessionId: string;
      readonly result: MaintenanceCompletion;
      readonly aircraft: Pick<
        ServerAircraft,
        'hobbs_hours' | 'remaining_life_hours' | 'max_life_hours' | 'last_maintenance_hobbs'
      >;
      readonly mechanics: readonly Omit<ServerEmployeeProgress, 'grade'>[];
    }
  | { readonly op: 'CANCEL'; readonly localId: number; readonly sessionId: string; readonly economy: ServerEconomy };

const takesInstance = declareArguments<[instanceId: string]>(text);
const takesSession = declareArguments<[sessionId: string]>(text);

export const fleetApiMembers = {
  aircraftPurchase: requestChannel(
    'v1:aircraft-purchase',
    declareArguments<[aircraftTypeId: string, options: PurchaseOptions]>(text, anyObject),
    declareServerAnswerType<'POST /v1/aircraft/purchase'>(),
  ),
  aircraftSell: requestChannel('v1:aircraft-sell', takesInstance, declareServerAnswerType<'POST /v1/aircraft/sell'>()),
  /**
   * Reserves an id and a registration for the lease, before the player confirms it. If an argument is invalid, the call fails
   * with "INVALID_LEASE_CONFIRMATION".
   */
  reserveAircraftLease: requestChannel(
    'v1:reserve-aircraft-lease',
    declareArguments<
      [typeId: UncheckedArgument<string>, pickup: UncheckedArgument<string>, registration: UncheckedArgument<string>]
    >(anything, anything, anything),
    declareAnswerType<LeaseRequestIdAndRegistration>(),
  ),
  aircraftLease: requestChannel(
    'v1:aircraft-lease',
    declareArguments<[aircraftTypeId: string, options: LeaseRequestIdAndRegistration & { readonly pickupIcao: string }]>(
      text,
      anyObject,
    ),
    declareServerAnswerType<'POST /v1/aircraft/lease'>(),
  ),
  /**
   * `expectedDueAt` is the end of the current lease, as the page shows it. If the lease has another end, the server refuses the
   * renewal. `next` is what the player wants to do after the renewal.
   */
  aircraftRenewLease: requestChannel(
    'v1:aircraft-renew-lease',
    declareArguments<[instanceId: string, expectedDueAt: string, next?: PlannedStep]>(text, text, absentOr(nullOr(anyObject))),
    declareServerAnswerType<'POST /v1/aircraft/renew-lease'>(),
  ),
  aircraftReturnLease: requestChannel(
    'v1:aircraft-return-lease',
    takesInstance,
    declareServerAnswerType<'POST /v1/aircraft/return-lease'>(),
  ),
  onLeaseReturned: pushChannel('v1:lease-returned', declarePayloadType<[lease: ReturnedLease]>()),
  aircraftImport: requestChannel(
    'v1:aircraft-import',
    noArguments,
    declareServerAnswerType<'POST /v1/migration/import-aircraft'>(),
  ),
  aircraftLinkInstance: requestChannel(
    'v1:aircraft-link-instance',
    declareArguments<[localId: number, instanceId: string]>(number, text),
    declareAnswerType<true>(),
  ),

  /** Moves an aircraft to another airport. Without `kind`, the move is a "FERRY". */
  aircraftRelocate: requestChannel(
    'v1:aircraft-relocate',
    declareArguments<[aircraftLocalId: number, toIcao: string, kind?: 'FERRY' | 'HUB_MOVE', searchId?: string | null]>(
      number,
      text,
      absentOr(oneOf('FERRY', 'HUB_MOVE')),
      absentOr(nullOr(text)),
    ),
    declareServerAnswerType<'POST /v1/operations/relocate'>(),
  ),
  /**
   * To be called when an aircraft is due at its destination. `etaIso` is the arrival time that the page shows, by which the main
   * process recognises an outdated call.
   */
  transitArrive: requestChannel(
    'v1:transit-arrive',
    declareArguments<[aircraftLocalId: number, toIcao: string, etaIso: string | null]>(number, text, nullOr(text)),
    declareServerAnswerType<'POST /v1/operations/transit/arrive'>(),
  ),
  aircraftCraft: requestChannel(
    'v1:aircraft-craft',
    declareArguments<[craftType: string, locationIcao: string | null]>(text, nullOr(text)),
    declareServerAnswerType<'POST /v1/operations/craft'>(),
  ),
  aircraftCraftGrade: requestChannel(
    'v1:aircraft-craft-grade',
    declareArguments<[instanceId: string, grade: CraftedAircraftGrade]>(text, oneOf(...gradesOfAircraftFromBlueprints)),
    declareServerAnswerType<'POST /v1/operations/craft/grade'>(),
  ),

  marketUsedList: requestChannel(
    'v1:market-used-list',
    declareArguments<[regionCode: string]>(text),
    declareServerAnswerType<'GET /v1/market/used'>(),
  ),
  marketUsedPurchase: requestChannel(
    'v1:market-used-purchase',
    declareArguments<[payload: UsedPurchase]>(anyObject),
    declareServerAnswerType<'POST /v1/market/used/purchase'>(),
  ),

  maintenanceStart: requestChannel(
    'v1:maintenance-start',
    declareArguments<[aircraftLocalId: number, options?: MaintenanceCoupons | null]>(number, absentOr(nullOr(anyObject))),
    declareServerAnswerType<'POST /v1/maintenance/start'>(),
  ),
  maintenanceComplete: requestChannel(
    'v1:maintenance-complete',
    takesSession,
    declareServerAnswerType<'POST /v1/maintenance/complete'>(),
  ),
  /**
   * To be called when the page has processed the end of the maintenance. Until then, each answer of `maintenanceReconcilePlan`
   * contains this maintenance.
   */
  maintenanceCompleteLocalAck: requestChannel('v1:maintenance-complete-local-ack', takesSession, declareAnswerType<true>()),
  maintenanceCancel: requestChannel(
    'v1:maintenance-cancel',
    takesSession,
    declareServerAnswerType<'POST /v1/maintenance/cancel'>(),
  ),
  maintenanceReconcilePlan: requestChannel(
    'v1:maintenance-reconcile-plan',
    noArguments,
    declareAnswerType<MaintenanceReconcileAnswer>(),
  ),
  onMaintenanceSynced: pushChannel('v1:maintenance-synced', declarePayloadType<[event: LateAnswerAboutMaintenance]>()),
} as const;
