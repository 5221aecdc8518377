import { expect, test, vi } from 'vitest';
import type { RecruitmentDrawResult } from '../../rules/records/server/staffCalls.ts';
import { loadPage } from '../state/testStoresFilledFromSave.ts';

const grades = { sr: 'SR', c: 'C', ssr: 'SSR', r: 'R' } as const;
const pool = Object.entries(grades).map(([id, grade]) => ({ id, grade, role: 'PILOT', name: id }));
const roll = (id: keyof typeof grades, result_type: RecruitmentDrawResult['result_type'] = 'NEW'): RecruitmentDrawResult => ({
  result_type,
  employee_type_id: id,
  rolled_grade: grades[id],
  instance_id: `instance-${id}`,
});

/** Opens the dialog with a mock server, which draws `rolls` and hires everybody until `refusal` is set. */
const open = async (rolls: readonly RecruitmentDrawResult[]) => {
  const server = { refusal: '', waiting: new Set<string>() };
  const economy = { special_currency: 7 };
  const page = await loadPage(null, {
    gachaRoll: async () => {
      for (const each of rolls) if (each.result_type === 'NEW') server.waiting.add(each.instance_id ?? '');
      return { ok: true, data: { rolls, economy, pity: {}, employees: [] } };
    },
    employeePendingContracts: async () => ({
      ok: true,
      data: { pending: [...server.waiting].map((instance_id) => ({ employee: { instance_id } })) },
    }),
    employeeHireContract: async (instanceId, next) => {
      const message = JSON.stringify({ code: server.refusal });
      if (server.refusal) return { ok: false, code: 'CONFLICT', message, retryable: false };
      server.waiting.delete(String(instanceId));
      return { ok: true, data: { economy, contract: { fee: 1 }, employees: [] }, requestId: 'hired', next };
    },
    employeeMirrorSync: async () => ({ ok: true }),
  });
  Object.assign(window, { employeesAPI: { getAll: async () => pool } });
  page.usePlayerStore.setState({ specialCurrency: 10 });
  const recruitment = await import('./recruitmentStore.ts');
  const close = recruitment.prepareRecruitmentDialog();
  await recruitment.refreshPendingContracts();
  const state = () => recruitment.useRecruitment.getState();
  await vi.waitUntil(() => state().pool !== null);
  page.takeCalls();
  const countCalls = (name: string) => page.takeCalls().filter(([member]) => member === name).length;
  return { ...recruitment, ...page, server, state, close, countCalls };
};

test('all new recruits are hired and introduced one by one, even if the player double-clicks', async () => {
  const { recruitEmployees, showNextScreen, showNextHighGradeResult, state, server, takeCalls, usePlayerStore } = await open([
    roll('sr'),
    roll('c', 'DUPLICATE'),
    roll('ssr'),
    roll('r'),
    roll('c', 'DUPLICATE'),
  ]);
  await recruitEmployees(5);
  expect(server.waiting.size).toBe(0);
  expect(takeCalls().map(([name]) => name)).toContain('triggerUpload');
  expect(usePlayerStore.getState().specialCurrency).toBe(7);
  const screens = (['film', 'reveal', 'film', 'cards', 'cards'] as const).map((screen) => {
    showNextScreen(screen);
    return state().screen;
  });
  expect(screens).toEqual(['reveal', 'cards', 'cards', 'presentation', 'presentation']);
  for (let press = 0; press < 2; press++) showNextScreen('presentation', 0);
  expect(state().index).toBe(1);
  for (let press = 0; press < 2; press++) showNextHighGradeResult(1);
  expect(state().index).toBe(3);
  showNextHighGradeResult(3);
  showNextScreen('presentation', 4);
  expect(state().screen).toBe('grid');
});

test('while the company can’t afford to hire a recruit, the player can’t recruit anybody else', async () => {
  const { recruitEmployees, retryHiring, state, server, countCalls } = await open([roll('r')]);
  server.refusal = 'INSUFFICIENT_FUNDS';
  await recruitEmployees(1);
  await vi.waitUntil(() => state().isPendingKnown);
  expect(state()).toMatchObject({
    screen: 'select',
    pending: ['instance-r'],
    contractError: 'INSUFFICIENT_FUNDS',
    isDrawing: false,
  });
  countCalls('');
  await recruitEmployees(1);
  expect(countCalls('gachaRoll')).toBe(0);
  server.refusal = '';
  await Promise.all([retryHiring('instance-r'), retryHiring('instance-r')]);
  expect(countCalls('employeeHireContract')).toBe(1);
  expect(state()).toMatchObject({ pending: [], isPendingKnown: true, contractError: null, contractingPendingId: null });
});

test('recruiting goes on after the player has closed the dialog, and can’t be started again until it has finished', async () => {
  const { recruitEmployees, close, prepareRecruitmentDialog, state, server, countCalls } = await open([roll('ssr')]);
  const drawing = recruitEmployees(1);
  close();
  prepareRecruitmentDialog();
  await recruitEmployees(1);
  await drawing;
  expect(server.waiting.size).toBe(0);
  expect(countCalls('gachaRoll')).toBe(1);
  expect(state()).toMatchObject({ screen: 'select', isDrawing: false, results: [] });
});
