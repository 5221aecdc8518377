/*
 * Tests the staff requests on a page whose server answers are faked, and watches three things: the
 * outcome a function returns, the calls that were made, and the staff in the store afterwards. The
 * page starts with employees 1 and 2, but reading the save again brings only employee 9, so the
 * ids alone show whether a reload took place.
 */
import { expect, test } from 'vitest';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { EnhancementQuote } from '../../rules/records/server/staffCalls.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

type Row = LoadSyncSnapshot['employees'][number];
const row = (columns: Partial<Row>) =>
  castPartialObject<Row>({ hired_id: 1, assigned_aircraft_id: null, skills: '[]', ...columns });
const quote = castPartialObject<EnhancementQuote>({ money_cost: 900, enhancement_tier: 1, skill_reroll_count: 3 });
/**
 * What a request must send for the quote above: its money cost of 900 and its tier 1 become the
 * expected values. The reroll count 3 isn't part of this object and goes as a separate argument of
 * the skill exchange.
 */
const price = { expected_money_cost: 900, expected_tier: 1 };

/**
 * Loads a page with two employees, of whom only the first is on the server. After a successful request, the save contains a third
 * employee instead, which shows whether the page has read the save again.
 */
const openOffice = async (answers: Parameters<typeof loadPage>[1]) => {
  const employees = [row({ server_instance_id: 'uuid' }), row({ hired_id: 2, server_instance_id: null })];
  const { takeCalls, useStaffStore } = await loadPage(
    { employees },
    {
      getMovementProjection: () => ({
        epoch: 'run',
        sequence: 1,
        aircraft: [],
        aiMissions: [],
        employees: [row({ hired_id: 9 })],
      }),
      ...answers,
    },
  );
  return {
    takeCalls,
    // A function, so that each call reads the store as it is at that moment.
    staff: () => useStaffStore.getState().employees.map(({ hired_id }) => hired_id),
    ...(await import('./serverRequestsAboutStaff.ts')),
  };
};
/**
 * Here ok says that the server accepted the request, and success how it ended. With false, the
 * promotion was carried out but failed, and the staff is still read again, hence the 9 in the
 * second case below.
 */
const accepted = (success: boolean) => async () => ({ ok: true, data: { economy: null, result: { success } } });

test.each([
  [accepted(true), 'promoted', [9]],
  [accepted(false), 'failed', [9]],
  [async () => ({ ok: false }), 'refused', [1, 2]],
])(
  'the page requests a promotion with training manuals at the price that the player has seen (outcome: $1)',
  async (employeePromoteManual, outcome, staffAfter) => {
    const { promoteWithManual, takeCalls, staff } = await openOffice({ employeePromoteManual });
    expect(await promoteWithManual(1, quote)).toBe(outcome);
    expect(takeCalls()[0]).toEqual(['employeePromoteManual', 'uuid', price]);
    expect(staff()).toEqual(staffAfter);
  },
);

test('the server is never asked about an employee who has no server id', async () => {
  const { promoteWithCard, swapSkillSlot, convertCardToManual, fireEmployee, takeCalls } = await openOffice({});
  // Employee 2 has no server id, and 3 and 4 aren't on the staff at all. The ids differ so that no
  // request gets in the way of another, and the dismissal of 2 starts only after these three have
  // ended.
  const answers = [promoteWithCard(2, quote), swapSkillSlot(3, null, quote), convertCardToManual(4, { all: true })];
  // The set merges equal answers, so a single one other than refused would make the comparison
  // fail.
  expect(new Set([...(await Promise.all(answers)), await fireEmployee(2)])).toEqual(new Set(['refused']));
  expect(takeCalls()).toEqual([]);
});

test('an employee is dismissed only once, even if the player clicks twice', async () => {
  const { swapSkillSlot, fireEmployee, takeCalls, staff } = await openOffice({
    employeeRerollSkill: async () => ({ ok: false }),
    employeeFire: accepted(true),
  });
  expect(await swapSkillSlot(1, 'P01', quote)).toBe('refused');
  // Comparing the whole list also proves that the refused exchange caused no further call.
  expect(takeCalls()).toEqual([['employeeRerollSkill', 'uuid', 'P01', 3, price]]);
  // The second click shares the result of the first one.
  expect(await Promise.all([fireEmployee(1), fireEmployee(1)])).toEqual(['fired', 'fired']);
  expect(takeCalls().filter(([member]) => member === 'employeeFire')).toHaveLength(1);
  expect(staff()).toEqual([9]);
});
