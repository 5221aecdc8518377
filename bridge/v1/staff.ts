/** Calls for employees: recruitment, assignment to aircraft and hubs, training and bonuses. */

import type { ExpectedPrice } from '../../rules/records/server/staffCalls.ts';
import type { PlannedStep } from '../../rules/records/server/stepsAfterAnswer.ts';
import { type CockpitSeat, cockpitSeats, type EmployeeRole, employeeRoles } from '../../rules/records/staff.ts';
import { absentOr, anyObject, anything, listOf, nullOr, number, oneOf, text } from '../../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  requestChannel,
  type UncheckedArgument,
} from '../channelDeclarations.ts';
import { declareServerAnswerType } from './declareServerAnswerType.ts';

/** The local ids of an aircraft and its pilots. */
export interface AircraftCrew {
  readonly aircraftLocalId: number;
  readonly captainHiredId: number | null;
  readonly copilotHiredId: number | null;
}

/** Checks `next`: what the player wants to do after the call. */
const next = absentOr(nullOr(anyObject));
/** `price` is the price that the player was shown. */
const takesPriced = declareArguments<[instanceId: string, price?: ExpectedPrice | null]>(text, absentOr(nullOr(anyObject)));

export const staffApiMembers = {
  gachaRoll: requestChannel(
    'v1:gacha-roll',
    declareArguments<[role: EmployeeRole, count: 1 | 5, next?: PlannedStep]>(oneOf(...employeeRoles), oneOf(1, 5), next),
    declareServerAnswerType<'POST /v1/gacha/roll'>(),
  ),
  employeePendingContracts: requestChannel(
    'v1:employee-pending-contracts',
    noArguments,
    declareServerAnswerType<'GET /v1/employees/pending-contracts'>(),
  ),
  employeeHireContract: requestChannel(
    'v1:employee-hire-contract',
    declareArguments<[instanceId: string, next?: PlannedStep]>(text, next),
    declareServerAnswerType<'POST /v1/employees/hire-contract'>(),
  ),
  employeeFire: requestChannel(
    'v1:employee-fire',
    declareArguments<[hiredId: number]>(number),
    declareServerAnswerType<'POST /v1/employees/fire'>(),
  ),

  employeeAssign: requestChannel(
    'v1:employee-assign',
    declareArguments<
      [
        employeeLocalId: number,
        aircraftLocalId: number | null,
        pilotSlot: CockpitSeat | null,
        icao: string | null,
        next?: PlannedStep,
      ]
    >(number, nullOr(number), nullOr(oneOf(...cockpitSeats)), nullOr(text), next),
    declareServerAnswerType<'POST /v1/employees/assign'>(),
  ),
  /** Assigns captains and copilots to several aircraft at once. If one of the seats can't be filled, nobody is assigned. */
  employeeAssignBatch: requestChannel(
    'v1:employee-assign-batch',
    declareArguments<[entries: readonly AircraftCrew[], next?: PlannedStep]>(listOf(anyObject), next),
    declareServerAnswerType<'POST /v1/employees/assign-batch'>(),
  ),

  /** Returns the price of the employee's next promotion. At the highest tier, returns the price of exchanging a skill instead. */
  employeeEnhancementQuote: requestChannel(
    'v1:employee-enhancement-quote',
    declareArguments<[instanceId: UncheckedArgument<string>]>(anything),
    declareServerAnswerType<'GET /v1/employees/enhancement-quote'>(),
  ),
  employeeEnhance: requestChannel('v1:employee-enhance', takesPriced, declareServerAnswerType<'POST /v1/employees/enhance'>()),
  employeePromoteManual: requestChannel(
    'v1:employee-promote-manual',
    takesPriced,
    declareServerAnswerType<'POST /v1/employees/promote-manual'>(),
  ),
  employeeRerollSkill: requestChannel(
    'v1:employee-reroll-skill',
    declareArguments<
      [instanceId: string, swapSlotSkillId: string | null, expectedRerollCount: number, price?: ExpectedPrice | null]
    >(text, nullOr(text), number, absentOr(nullOr(anyObject))),
    declareServerAnswerType<'POST /v1/employees/reroll-skill'>(),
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
  employeeConvertCard: requestChannel(
    'v1:employee-convert-card',
    declareArguments<[instanceId: string, all?: UncheckedArgument<boolean>]>(text, anything),
    declareServerAnswerType<'POST /v1/employees/convert-card'>(),
  ),
  employeeBonus: requestChannel(
    'v1:employee-bonus',
    declareArguments<[employeeLocalId: number, multiplier: number]>(number, number),
    declareServerAnswerType<'POST /v1/operations/employee-bonus'>(),
  ),

  employeeImport: requestChannel(
    'v1:employee-import',
    noArguments,
    declareServerAnswerType<'POST /v1/migration/import-employees'>(),
  ),
  /** Tells the server which aircraft or hub each imported employee is assigned to, since `employeeImport` doesn't send that. */
  employeeSyncAssignments: requestChannel(
    'v1:employee-sync-assignments',
    noArguments,
    declareAnswerType<{ readonly sent: number; readonly failed: number; readonly skipped: number }>(),
  ),
  employeeMirrorSync: requestChannel(
    'v1:employee-mirror-sync',
    noArguments,
    declareAnswerType<
      | { readonly ok: true; readonly inserted: number; readonly updated: number; readonly removed: number }
      | { readonly ok: false; readonly code: string; readonly retryable: boolean }
    >(),
  ),
} as const;
