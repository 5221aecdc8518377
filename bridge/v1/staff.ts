/** Calls for employees: recruitment, assignment to aircraft and hubs, training and bonuses. */

import type { ExpectedPrice } from '../../rules/records/server/staffCalls.ts';
import type { PlannedStep } from '../../rules/records/server/stepsAfterAnswer.ts';
import { type EmployeeRole, employeeRoles, type PilotSlot, pilotSlots } from '../../rules/records/staff.ts';
import { anything, nullable, number, oneOf, optional, record, recordList, text } from '../checks.ts';
import { answersWith, noArguments, request, takesArguments, type UncheckedArgument } from '../table.ts';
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
const takesPriced = takesArguments<[instanceId: string, price?: ExpectedPrice | null]>(text, optional(nullable(record)));

export const staffApiMembers = {
  gachaRoll: request(
    'v1:gacha-roll',
    takesArguments<[role: EmployeeRole, count: 1 | 5, next?: PlannedStep]>(oneOf(...employeeRoles), oneOf(1, 5), next),
    serverAnswer<'POST /v1/gacha/roll'>(),
  ),
  employeePendingContracts: request(
    'v1:employee-pending-contracts',
    noArguments,
    serverAnswer<'GET /v1/employees/pending-contracts'>(),
  ),
  employeeHireContract: request(
    'v1:employee-hire-contract',
    takesArguments<[instanceId: string, next?: PlannedStep]>(text, next),
    serverAnswer<'POST /v1/employees/hire-contract'>(),
  ),
  employeeFire: request('v1:employee-fire', takesArguments<[hiredId: number]>(number), serverAnswer<'POST /v1/employees/fire'>()),

  employeeAssign: request(
    'v1:employee-assign',
    takesArguments<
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
    takesArguments<[entries: readonly AircraftCrew[], next?: PlannedStep]>(recordList, next),
    serverAnswer<'POST /v1/employees/assign-batch'>(),
  ),

  /** Returns the price of the employee's next promotion. At the highest tier, returns the price of exchanging a skill instead. */
  employeeEnhancementQuote: request(
    'v1:employee-enhancement-quote',
    takesArguments<[instanceId: UncheckedArgument<string>]>(anything),
    serverAnswer<'GET /v1/employees/enhancement-quote'>(),
  ),
  employeeEnhance: request('v1:employee-enhance', takesPriced, serverAnswer<'POST /v1/employees/enhance'>()),
  employeePromoteManual: request('v1:employee-promote-manual', takesPriced, serverAnswer<'POST /v1/employees/promote-manual'>()),
  employeeRerollSkill: request(
    'v1:employee-reroll-skill',
    takesArguments<
      [instanceId: string, swapSlotSkillId: string | null, expectedRerollCount: number, price?: ExpectedPrice | null]
    >(text, nullable(text), number, optional(nullable(record))),
    serverAnswer<'POST /v1/employees/reroll-skill'>(),
    (
      instanceId: string,
      swapSlotSkillId: string | null | undefined,
      expectedRerollCount: number,
      price?: ExpectedPrice | null,
    ) => [instanceId, swapSlotSkillId ?? null, expectedRerollCount, price],
  ),
  /**
   * Turns one of the employee's duplicate cards into training manuals, or all of them if `all` is true. The player gets such a
   * card each time that the employee comes up again as a job candidate.
   */
  employeeConvertCard: request(
    'v1:employee-convert-card',
    takesArguments<[instanceId: string, all?: UncheckedArgument<boolean>]>(text, anything),
    serverAnswer<'POST /v1/employees/convert-card'>(),
  ),
  employeeBonus: request(
    'v1:employee-bonus',
    takesArguments<[employeeLocalId: number, multiplier: number]>(number, number),
    serverAnswer<'POST /v1/operations/employee-bonus'>(),
  ),

  employeeImport: request('v1:employee-import', noArguments, serverAnswer<'POST /v1/migration/import-employees'>()),
  /** Tells the server which aircraft or hub each imported employee is assigned to, since `employeeImport` doesn't send that. */
  employeeSyncAssignments: request(
    'v1:employee-sync-assignments',
    noArguments,
    answersWith<{ readonly sent: number; readonly failed: number; readonly skipped: number }>(),
  ),
  employeeMirrorSync: request(
    'v1:employee-mirror-sync',
    noArguments,
    answersWith<
      | { readonly ok: true; readonly inserted: number; readonly updated: number; readonly removed: number }
      | { readonly ok: false; readonly code: string; readonly retryable: boolean }
    >(),
  ),
} as const;
