/** Calls for employees: recruitment, seats, training and bonuses. */

import type { PlannedStep } from '../../rules/records/server/nextSteps.ts';
import type { ExpectedPrice } from '../../rules/records/server/staffCalls.ts';
import { type EmployeeRole, employeeRoles, type PilotSlot, pilotSlots } from '../../rules/records/staff.ts';
import { anything, nullable, number, oneOf, optional, record, records, text } from '../checks.ts';
import { answers, none, request, takes, type Unjudged } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

/** The local ids of an aircraft and its pilots. */
export interface AircraftCrew {
  readonly aircraftLocalId: number;
  readonly captainHiredId: number | null;
  readonly copilotHiredId: number | null;
}

/** Checks `next`: what the player wants to do after the call. */
const next = optional(nullable(record));
/** `price` is the price that the player was shown. */
const takesPriced = takes<[instanceId: string, price?: ExpectedPrice | null]>(text, optional(nullable(record)));

export const staffMembers = {
  gachaRoll: request(
    'v1:gacha-roll',
    takes<[role: EmployeeRole, count: 1 | 5, next?: PlannedStep]>(oneOf(...employeeRoles), oneOf(1, 5), next),
    serverAnswer<'POST /v1/gacha/roll'>(),
  ),
  employeePendingContracts: request('v1:employee-pending-contracts', none, serverAnswer<'GET /v1/employees/pending-contracts'>()),
  employeeHireContract: request(
    'v1:employee-hire-contract',
    takes<[instanceId: string, next?: PlannedStep]>(text, next),
    serverAnswer<'POST /v1/employees/hire-contract'>(),
  ),
  employeeFire: request('v1:employee-fire', takes<[hiredId: number]>(number), serverAnswer<'POST /v1/employees/fire'>()),

  employeeAssign: request(
    'v1:employee-assign',
    takes<
      [
        employeeLocalId: number,
        aircraftLocalId: number | null,
        pilotSlot: PilotSlot | null,
        icao: string | null,
        next?: PlannedStep,
      ]
    >(number, nullable(number), nullable(oneOf(...pilotSlots)), nullable(text), next),
    serverAnswer<'POST /v1/employees/assign'>(),
  ),
  /** Assigns captains and copilots to several aircraft at once. If one of the seats can't be filled, nobody is assigned. */
  employeeAssignBatch: request(
    'v1:employee-assign-batch',
    takes<[entries: readonly AircraftCrew[], next?: PlannedStep]>(records, next),
    serverAnswer<'POST /v1/employees/assign-batch'>(),
  ),

  /** Returns the price of the employee's next promotion. At the highest tier, returns the price of exchanging a skill instead. */
  employeeEnhancementQuote: request(
    'v1:employee-enhancement-quote',
    takes<[instanceId: Unjudged<string>]>(anything),
    serverAnswer<'GET /v1/employees/enhancement-quote'>(),
  ),
  employeeEnhance: request('v1:employee-enhance', takesPriced, serverAnswer<'POST /v1/employees/enhance'>()),
  employeePromoteManual: request('v1:employee-promote-manual', takesPriced, serverAnswer<'POST /v1/employees/promote-manual'>()),
  employeeRerollSkill: request(
    'v1:employee-reroll-skill',
    takes<[instanceId: string, swapSlotSkillId: string | null, expectedRerollCount: number, price?: ExpectedPrice | null]>(
      text,
      nullable(text),
      number,
      optional(nullable(record)),
    ),
    serverAnswer<'POST /v1/employees/reroll-skill'>(),
    (
      instanceId: string,
      swapSlotSkillId: string | null | undefined,
      expectedRerollCount: number,
      price?: ExpectedPrice | null,
    ) => [instanceId, swapSlotSkillId ?? null, expectedRerollCount, price],
  ),
  /** Turns one of the employee's duplicate cards into training manuals, or all of these cards if `all` is true. */
  employeeConvertCard: request(
    'v1:employee-convert-card',
    takes<[instanceId: string, all?: Unjudged<boolean>]>(text, anything),
    serverAnswer<'POST /v1/employees/convert-card'>(),
  ),
  employeeBonus: request(
    'v1:employee-bonus',
    takes<[employeeLocalId: number, multiplier: number]>(number, number),
    serverAnswer<'POST /v1/operations/employee-bonus'>(),
  ),

  employeeImport: request('v1:employee-import', none, serverAnswer<'POST /v1/migration/import-employees'>()),
  /** Tells the server which aircraft or hub each imported employee is assigned to, since `employeeImport` doesn't send that. */
  employeeSyncAssignments: request(
    'v1:employee-sync-assignments',
    none,
    answers<{ readonly sent: number; readonly failed: number; readonly skipped: number }>(),
  ),
  employeeMirrorSync: request(
    'v1:employee-mirror-sync',
    none,
    answers<
      | { readonly ok: true; readonly inserted: number; readonly updated: number; readonly removed: number }
      | { readonly ok: false; readonly code: string; readonly retryable: boolean }
    >(),
  ),
} as const;
