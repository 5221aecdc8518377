/**
 * Raises employees to the next tier in exchange for training manuals or duplicate cards. The player gets such a card whenever an
 * employee is drawn by lot again. If an employee is at the highest tier, a skill can be replaced instead.
 */
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { EnhancementQuote, ExpectedPrice } from '../../rules/records/server/staffCalls.ts';
import type { EmployeeGrade } from '../../rules/records/staff.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import {
  getBonusSkillCandidates,
  getTierUpgradeCardCost,
  getTierUpgradeManualCost,
  HIGHEST_PROMOTION_TIER,
} from '../../rules/staff/promotion.ts';
import { calcSalary } from '../../rules/staff/salaries.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import type { Employee } from '../playerGameState.ts';
import { pickRandomOne } from '../randomPick.ts';
import { conflict } from '../refusals.ts';
import { findEmployee } from './employeeRecords.ts';
import { staffOf, toStaffMember } from './staffMembers.ts';

/** The chance that a promotion with manuals succeeds, by the tier that the employee would reach. */
const successChances = [0, 0.8, 0.6, 0.4, 0.25] as const;

const manualsForCard: Readonly<Record<EmployeeGrade, number>> = { C: 1, R: 3, SR: 5, SSR: 10 };

/** Returns the price of the next tier. If the employee is at the highest tier, returns the price of replacing a skill. */
export const quoteTraining = ({ game, reference }: EndpointContext, employee: Employee): EnhancementQuote => {
  const { instance_id, enhancement_tier, skill_reroll_count, grade, current_rating } = employee;
  const salary = calcSalary(current_rating, grade);
  const quoted = { instance_id, enhancement_tier, skill_reroll_count };
  if (enhancement_tier >= HIGHEST_PROMOTION_TIER) {
    return { ...quoted, money_cost: 10 * salary, card_cost: 0, manual_cost: 0, success_chance: 1 };
  }
  const staff = staffOf(game, reference);
  const target = enhancement_tier + 1;
  return {
    ...quoted,
    money_cost: 5 * salary * target,
    card_cost: getTierUpgradeCardCost(target),
    manual_cost: getTierUpgradeManualCost(grade, getAssignedHrSkillValue(staff, 'H10')),
    success_chance: Math.min(1, (successChances[target] ?? 0) * (1 + getAssignedHrSkillValue(staff, 'H07'))),
  };
};

/** Returns the current price. Throws when the player was shown another price. */
const agreedQuote = (context: EndpointContext, employee: Employee, shown: ExpectedPrice): EnhancementQuote => {
  const quote = quoteTraining(context, employee);
  const { expected_money_cost = quote.money_cost, expected_tier = quote.enhancement_tier } = shown;
  if (expected_money_cost !== quote.money_cost || expected_tier !== quote.enhancement_tier) throw conflict('QUOTE_CHANGED');
  return quote;
};

/** Picks a random skill that the employee doesn't have yet. */
const drawSkill = (
  { reference, rng }: EndpointContext,
  employee: Employee,
  excludedIds: readonly string[] = [],
): string | null => {
  const held = toStaffMember(reference, employee).skills.flatMap(({ skill_id }) => skill_id ?? []);
  return pickRandomOne(getBonusSkillCandidates(employee.role, employee.grade, [...held, ...excludedIds]), rng) ?? null;
};

const promote = (context: EndpointContext, employee: Employee): void => {
  employee.enhancement_tier += 1;
  if (employee.enhancement_tier === HIGHEST_PROMOTION_TIER) employee.bonus_skill_id = drawSkill(context, employee);
};

const belowLastTier = (context: EndpointContext, instanceId: string): Employee => {
  const employee = findEmployee(context, instanceId);
  if (employee.enhancement_tier >= HIGHEST_PROMOTION_TIER) throw conflict('LAST_TIER');
  return employee;
};

type ByCard = 'POST /v1/employees/enhance';

export const promoteWithDuplicateCards = (context: EndpointContext, wish: ServerRequest<ByCard>): ServerReplyData<ByCard> => {
  const { instance_id } = wish;
  const employee = belowLastTier(context, instance_id);
  const { money_cost, card_cost, enhancement_tier: from_tier } = agreedQuote(context, employee, wish);
  if (employee.dup_cards < card_cost) throw conflict('CARDS_MISSING');
  context.pay(money_cost, 'PROMOTION');
  employee.dup_cards -= card_cost;
  promote(context, employee);
  return {
    economy: context.game.economy,
    employee,
    enhance: { instance_id, money_cost, from_tier, to_tier: employee.enhancement_tier },
  };
};

type ByManual = 'POST /v1/employees/promote-manual';

/** Promotes an employee in exchange for manuals and money. Both are spent even if the promotion fails. */
export const promoteWithManuals = (context: EndpointContext, wish: ServerRequest<ByManual>): ServerReplyData<ByManual> => {
  const { company, economy } = context.game;
  const employee = belowLastTier(context, wish.instance_id);
  const { money_cost, manual_cost, success_chance } = agreedQuote(context, employee, wish);
  if (company.training_manual < manual_cost) throw conflict('MANUALS_MISSING');
  const txn_id = context.pay(money_cost, 'PROMOTION');
  company.training_manual -= manual_cost;
  const success = context.rng() < success_chance;
  if (success) promote(context, employee);
  return {
    employees: [employee],
    training_manual: company.training_manual,
    economy,
    result: { success, instance_id: employee.instance_id, money_cost, txn_id },
  };
};

type Swap = 'POST /v1/employees/reroll-skill';

/** Stores which skill the player replaces first. From then on, only the skill that has taken its place can be replaced. */
const openSlot = ({ reference }: EndpointContext, employee: Employee, chosen: string | null): void => {
  if (employee.swap_slot_skill_id !== null) return;
  // Slot 0 holds the passive skill, which can't be replaced.
  const isHeld = toStaffMember(reference, employee).skills.some(({ slot, skill_id }) => slot > 0 && skill_id === chosen);
  if (!isHeld) throw conflict('SKILL_NOT_CHANGEABLE');
  employee.swap_slot_original_skill_id = chosen;
};

export const swapSkill = (context: EndpointContext, wish: ServerRequest<Swap>): ServerReplyData<Swap> => {
  const { company, economy } = context.game;
  const employee = findEmployee(context, wish.instance_id);
  if (employee.enhancement_tier < HIGHEST_PROMOTION_TIER) throw conflict('TIER_TOO_LOW');
  if (wish.expected_reroll_count !== employee.skill_reroll_count) throw conflict('QUOTE_CHANGED');
  const { money_cost } = agreedQuote(context, employee, wish);
  const skill = drawSkill(context, employee);
  if (!skill) throw conflict('NO_SKILL_LEFT');
  openSlot(context, employee, wish.swap_slot_skill_id);
  const txn_id = context.pay(money_cost, 'SKILL_CHANGE');
  employee.swap_slot_skill_id = skill;
  employee.skill_reroll_count += 1;
  return {
    employees: [employee],
    training_manual: company.training_manual,
    economy,
    result: { success: true, instance_id: employee.instance_id, money_cost, txn_id },
  };
};

/**
 * A newer version of the game can give people other skills of their own. This function then sees to it that nobody has a skill
 * twice, and that a skill for which the player has given up another one stays, even if the other one is gone.
 */
export const adaptSkillsToCatalogue = (context: EndpointContext): void => {
  for (const employee of context.game.employees) {
    const known = context.reference.employees.getById(employee.employee_type_id);
    if (!known || employee.enhancement_tier < HIGHEST_PROMOTION_TIER) continue;
    const own = known.skills.flatMap(({ skill_id }) => skill_id ?? []);
    const isOwn = (id: string | null) => id !== null && own.includes(id);
    const { swap_slot_skill_id: swapped, swap_slot_original_skill_id: original, bonus_skill_id: bonus } = employee;
    if (isOwn(swapped)) employee.swap_slot_original_skill_id = swapped;
    // The catalogue lists new skills last. So the employee keeps all other skills that they had before.
    else if (swapped && original !== bonus && !isOwn(original)) employee.swap_slot_original_skill_id = own.at(-1) ?? null;
    if (isOwn(bonus)) employee.bonus_skill_id = drawSkill(context, employee, own);
  }
};

type Convert = 'POST /v1/employees/convert-card';

export const convertDuplicateCardsToManuals = (
  context: EndpointContext,
  instanceId: string,
  { all }: { all: boolean },
): ServerReplyData<Convert> => {
  const { company } = context.game;
  const employee = findEmployee(context, instanceId);
  const cards = all ? employee.dup_cards : 1;
  if (cards === 0 || employee.dup_cards < cards) throw conflict('CARDS_MISSING');
  employee.dup_cards -= cards;
  company.training_manual += cards * manualsForCard[employee.grade];
  return { employees: [employee], training_manual: company.training_manual, economy: null };
};
