/** Calls about the staff: drawing candidates by lot, hiring them, their seats and their training. */
import type { CockpitSeat, EmployeeGrade, EmployeeRole } from '../staff.ts';
import type { EmptyRequest } from './accountCalls.ts';
import type { ServerEconomy, ServerEmployee, ServerMovement } from './company.ts';

/**
 * Gives the request and reply types of calls about employees, under their HTTP method and path.
 * Candidates are drawn, then hired by instance id, then given a seat and trained. Many replies
 * contain a list of `ServerEmployee`, while the calls for training share `TrainedWithManuals` and
 * `ExpectedPrice`. The quote supplies the figures that a paid training call can send back as
 * expected.
 */
export interface StaffCalls {
  'GET /v1/employees': { request: EmptyRequest; reply: { employees: readonly ServerEmployee[] } };
  'GET /v1/employees/pending-contracts': {
    request: EmptyRequest;
    reply: { pending: readonly Readonly<{ employee: Readonly<{ instance_id: string }> }>[] };
  };
  'POST /v1/gacha/roll': {
    request: { role: EmployeeRole; count: 1 | 5 };
    reply: {
      economy: ServerEconomy;
      rolls: readonly RecruitmentDrawResult[];
      employees: readonly ServerEmployee[];
      /**
       * Roles can be missing here, so a lookup may give undefined.
       */
      pity: Readonly<Partial<Record<EmployeeRole, number>>>;
    };
  };
  'POST /v1/employees/hire-contract': {
    request: { instance_id: string };
    reply: { economy: ServerEconomy; contract: { fee: number }; employees: readonly ServerEmployee[] };
  };
  'POST /v1/employees/fire': {
    request: { instance_id: string };
    reply: {
      instance_id: string;
      /**
       * Firing can end sessions as well. Whoever keeps a copy of them has to drop those with these
       * ids.
       */
      cancelled_ai_session_ids: readonly string[];
      employees: readonly ServerEmployee[];
    };
  };
  'POST /v1/employees/assign': {
    /**
     * All four fields must be sent, with null where a place doesn't apply. Leaving one out doesn't
     * fit the type.
     */
    request: {
      instance_id: string;
      aircraft_instance_id: string | null;
      pilot_slot: CockpitSeat | null;
      icao: string | null;
    };
    reply: {
      employees: readonly ServerEmployee[];
      /**
       * Null when the reply brings no new figures. Keep the known economy then, and don't
       * overwrite it with null.
       */
      economy: ServerEconomy | null;
      relocation: { from_icao: string; to_icao: string; cost: number } | null;
      movement: ServerMovement | null;
    };
  };
  'POST /v1/employees/assign-batch': {
    request: { entries: readonly AircraftCrewAssignment[] };
    reply: {
      employees: readonly ServerEmployee[];
      economy: ServerEconomy | null;
      movement: ServerMovement | null;
      /**
       * A plain number, unlike the single assignment, which has a `relocation` object or null.
       * Code shared by both calls must treat the two forms separately.
       */
      relocation_cost: number;
    };
  };
  'GET /v1/employees/enhancement-quote': { request: { instance_id: string }; reply: EnhancementQuote };
  'POST /v1/employees/enhance': {
    /**
     * The expected price comes from the quote: a `money_cost` of 5000 at `enhancement_tier` 2 is
     * sent as `expected_money_cost` 5000 and `expected_tier` 2.
     */
    request: { instance_id: string; action: 'PROMOTE_WITH_CARD' } & ExpectedPrice;
    reply: {
      economy: ServerEconomy;
      employee: ServerEmployee;
      enhance: { instance_id: string; money_cost: number; from_tier: number; to_tier: number };
    };
  };
  'POST /v1/employees/promote-manual': {
    request: { instance_id: string } & ExpectedPrice;
    reply: TrainedWithManuals & { result: TrainingResult };
  };
  'POST /v1/employees/reroll-skill': {
    request: {
      instance_id: string;
      swap_slot_skill_id: string | null;
      payment_mode: 'CASH';
      /**
       * Required, unlike the two fields of `ExpectedPrice`. Its counterpart in the quote is
       * `skill_reroll_count`.
       */
      expected_reroll_count: number;
    } & ExpectedPrice;
    reply: TrainedWithManuals & { result: TrainingResult };
  };
  'POST /v1/employees/convert-card': { request: { instance_id: string }; reply: TrainedWithManuals };
  'POST /v1/employees/convert-all-cards': { request: { instance_id: string }; reply: TrainedWithManuals };
  'POST /v1/operations/employee-bonus': {
    request: { employee_instance_id: string; multiplier: number };
    reply: { economy: ServerEconomy; bonus: { instance_id: string; amount: number; loyalty: number } };
  };
}

/**
 * The type doesn't tie the other fields to `result_type`: both ids can be null and `cash_amount`
 * can be missing whatever the result is. Test the field itself before using it.
 */
export type RecruitmentDrawResult = {
  readonly result_type: 'NEW' | 'DUPLICATE' | 'CASH';
  readonly employee_type_id: string | null;
  readonly cash_amount?: number;
  readonly rolled_grade: EmployeeGrade;
  readonly instance_id: string | null;
};

/**
 * Describes both seats of one aircraft at once. Null stands for a seat without a pilot, so an
 * entry that is meant to change one seat must still name the pilot in the other.
 */
export type AircraftCrewAssignment = {
  readonly aircraft_instance_id: string;
  readonly captain_instance_id: string | null;
  readonly copilot_instance_id: string | null;
};

/** The price that the player has seen. The server refuses the call if the price has changed. */
export type ExpectedPrice = { readonly expected_money_cost?: number; readonly expected_tier?: number };

/**
 * What the next promotion of an employee costs. At tier 4, this is the price for swapping a skill instead. `success_chance` is a
 * fraction, and the other numbers are whole.
 */
export type EnhancementQuote = {
  readonly instance_id: string;
  readonly enhancement_tier: number;
  readonly skill_reroll_count: number;
  readonly money_cost: number;
  readonly card_cost: number;
  readonly manual_cost: number;
  /**
   * 0.25 means one success in four tries. Multiply by 100 before showing it as a percentage.
   */
  readonly success_chance: number;
};

/**
 * `training_manual` is the company's stock as a number, not a difference to add. `economy` may be
 * null, for example when a caller converts cards, and the known figures then stay in force.
 */
type TrainedWithManuals = {
  readonly employees: readonly ServerEmployee[];
  readonly training_manual: number;
  readonly economy: ServerEconomy | null;
};

/**
 * False is still an answered call: the attempt was made and didn't work out. `money_cost` and
 * `txn_id` are there in both cases, so book the reply before looking at `success`.
 */
type TrainingResult = {
  readonly success: boolean;
  readonly instance_id: string;
  readonly money_cost: number;
  readonly txn_id: string;
};
