/** Promotes, retrains, rewards and dismisses employees. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { ExpectedPrice } from '../../rules/records/server/staffCalls.ts';
import type { EconomyMirror } from '../mirror/economyMirror.ts';
import { readSaveReadiness } from '../save/isCompanyInSave.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { impossibleNowFailure, localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface StaffTrainingServices extends Pick<EconomyMirror, 'applyEconomyMirror'>, Pick<SharedServices, 'save'> {
  readonly v1Caller: Pick<V1Caller, 'get' | 'mutate'>;
}

/** The price is part of the wish's name: the same promotion at another price is another wish. */
const priceName = (price: ExpectedPrice | null | undefined): string =>
  price ? `:${price.expected_tier}:${price.expected_money_cost}` : '';

const findInstance = (db: Database, hiredId: number): string | null =>
  db.prepare<[number], string>('SELECT server_instance_id FROM hired_employees WHERE hired_id = ?').pluck().get(hiredId) || null;

const isFlyingForCompany = (db: Database, hiredId: number): boolean =>
  db.prepare("SELECT 1 FROM ai_missions WHERE status = 'ACTIVE' AND ? IN (pilot_hired_id, copilot_hired_id)").get(hiredId) !==
  undefined;

export const createStaffTrainingHandlers = (services: StaffTrainingServices) => {
  const { v1Caller, save, applyEconomyMirror } = services;
  return {
    'v1:employee-enhancement-quote': async (instance_id) => {
      if (readSaveReadiness(save.getGameStateDb) !== 'READY') return localFailure('GAME_NOT_INITIALIZED', true);
      const isId = typeof instance_id === 'string' && instance_id !== '' && instance_id.length <= 128;
      return isId
        ? v1Caller.get('employeeEnhancementQuote', { instance_id })
        : { ...localFailure('INVALID_REQUEST', false), status: 400 };
    },
    'v1:employee-enhance': (instance_id, price) =>
      v1Caller.mutate(
        'enhanceEmployee',
        { instance_id, action: 'PROMOTE_WITH_CARD', ...price },
        `enhance:${instance_id}${priceName(price)}`,
      ),
    'v1:employee-promote-manual': async (instance_id, price) => {
      const wish = `promote-manual:${instance_id}${priceName(price)}`;
      const result = await v1Caller.mutate('promoteManual', { instance_id, ...price }, wish);
      if (result.ok && result.data.economy) applyEconomyMirror(result.data.economy);
      return result;
    },
    'v1:employee-reroll-skill': (instance_id, swap_slot_skill_id, expected_reroll_count, price) =>
      v1Caller.mutate(
        'rerollSkill',
        { instance_id, swap_slot_skill_id, payment_mode: 'CASH', expected_reroll_count, ...price },
        `reroll:${instance_id}:${swap_slot_skill_id ?? ''}:${expected_reroll_count}${priceName(price)}`,
      ),
    'v1:employee-convert-card': (instance_id, all?) =>
      all === true
        ? v1Caller.mutate('convertAllCards', { instance_id }, `convert-all:${instance_id}`)
        : v1Caller.mutate('convertCard', { instance_id }, `convert:${instance_id}`),
    'v1:employee-bonus': async (hiredId, multiplier) => {
      const employee_instance_id = findInstance(save.getGameStateDb(), hiredId);
      if (!employee_instance_id) return localFailure('EMPLOYEE_NOT_MIGRATED', false);
      const wish = `bonus:${employee_instance_id}:${multiplier}`;
      const result = await v1Caller.mutate('employeeBonus', { employee_instance_id, multiplier }, wish);
      if (result.ok) applyEconomyMirror(result.data.economy);
      return result;
    },
    'v1:employee-fire': async (hiredId) => {
      const db = save.getGameStateDb();
      const instance_id = findInstance(db, hiredId);
      if (!instance_id) return impossibleNowFailure('EMPLOYEE_INSTANCE_NOT_LINKED');
      if (isFlyingForCompany(db, hiredId)) return impossibleNowFailure('CREW_IN_FLIGHT');
      return v1Caller.mutate('employeeFire', { instance_id }, `employee-fire:${instance_id}`);
    },
  } satisfies Partial<PageCallHandlers>;
};
