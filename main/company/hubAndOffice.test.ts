import { expect, test, vi } from 'vitest';
import { createHubAndOfficeHandlers, type HubAndOfficeServices } from './hubAndOffice.ts';

const open = () => {
  const economy = { balance: 1 };
  const ask = vi.fn(async () => ({ ok: true, data: { economy } }));
  const applyEconomyMirror = vi.fn();
  const services = { v1Caller: { get: ask, mutate: ask }, applyEconomyMirror, save: {} } as unknown as HubAndOfficeServices;
  return { handlers: createHubAndOfficeHandlers(services), ask, applyEconomyMirror, economy };
};

test('after the purchase of a hub or an office upgrade, the new balance is saved before the page gets the answer', async () => {
  const { handlers, ask, applyEconomyMirror, economy } = open();
  await handlers['v1:hub-designate']('RKPU');
  await handlers['v1:office-upgrade']();
  expect(ask.mock.calls).toEqual([
    ['hubDesignate', { icao: 'RKPU' }, 'hub:RKPU'],
    ['officeUpgrade', {}, 'office-upgrade'],
  ]);
  expect(applyEconomyMirror.mock.calls).toEqual([[economy], [economy]]);
});

test.each<[unknown, unknown, boolean]>([
  ['RKPU', 0, true],
  ['KR-0012', 20, true],
  ['rkpu', 0, false],
  [null, 0, false],
  ['RKPU', -1, false],
  ['RKPU', 1.5, false],
])(
  'the list of players at a hub is requested only with valid ids (hub: %s, the list continues after player: %s, requested: %s)',
  async (icao, after, isAsked) => {
    const { handlers, ask } = open();
    const answer = await handlers['v1:community-hub-users'](icao, after);
    expect(answer).toMatchObject(isAsked ? { ok: true } : { ok: false, status: 400, code: 'INVALID_REQUEST' });
    const query = { icao, limit: '20', after_user_id: String(after) };
    expect(ask.mock.calls).toEqual(isAsked ? [['communityHubUsers', query]] : []);
  },
);
