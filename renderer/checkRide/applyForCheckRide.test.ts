import { expect, test } from 'vitest';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { RATING_DEFS } from '../../rules/staff/playerLicenceRatings.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

const offer = { dep: { icao: 'RKPU' }, arr: { icao: 'RKPC' }, token: 't', offer_id: 'o', expires_at: 'later' };
const success = (data: object) => () => Promise.resolve({ ok: true, data });
const refusal = (code: string, message?: string) => () => Promise.resolve({ ok: false, code, message });
const fee = success({ economy: { balance: 1 }, check_ride: { rating_index: 1 } });

const apply = async (answers: Record<string, () => unknown>, user: Partial<UserStatusRow> = {}, hubs = ['RKPU']) => {
  const player = castPartialObject<UserStatusRow>({ level: 5, balance: 6000, pilot_rating_index: 0, ...user });
  const page = await loadPage({ user: player }, { checkRidePay: fee, checkRideOffer: success({ offer }), ...answers });
  const { applyForCheckRide } = await import('./applyForCheckRide.ts');
  const [, multi] = RATING_DEFS;
  if (!multi) throw new Error('NO_RATING');
  page.usePlayerStore.setState({ hubIcaos: hubs });
  // The player closes the dialog during the application, opens it again and applies once more. The second application must do
  // nothing.
  const [result, again] = await Promise.all([applyForCheckRide(multi), applyForCheckRide(multi)]);
  expect(again).toBe('');
  const { checkRidePaidRatings, checkRideStatus } = page.usePlayerStore.getState();
  const called = page.takeCalls().map(([member]) => String(member));
  const steps = called.filter((member) => ['checkRidePay', 'checkRideOffer', 'startCheckRide'].includes(member));
  return { result, steps: steps.length, paid: checkRidePaidRatings, token: checkRideStatus?.mission.offerToken };
};

const riding = JSON.stringify({ status: 'ACTIVE', mission: { offerToken: 'other' } });
const noRoute = JSON.stringify({ code: 'NO_ROUTE' });

test.each<[string, Parameters<typeof apply>, object]>([
  ['the paid check ride is stored', [{}], { steps: 3, paid: [1], token: 't' }],
  [
    'the check ride also starts if the server answers that the fee was paid before',
    [{ checkRidePay: refusal('CONFLICT') }],
    { steps: 3, paid: [], token: 't' },
  ],
  [
    'no check ride is offered if the server refuses the fee',
    [{ checkRidePay: refusal('NETWORK_ERROR') }],
    { steps: 1, result: '오류가 발생했습니다.' },
  ],
  [
    'the fee also counts for the next try if the server finds no route',
    [{ checkRideOffer: refusal('X', noRoute) }],
    { steps: 2, paid: [1], token: undefined },
  ],
  [
    'an error message appears if the server refuses the check ride',
    [{ checkRideOffer: refusal('X', 'null') }],
    { steps: 2, result: '오류가 발생했습니다.' },
  ],
  ["no fee is paid if the player's level is too low", [{}, { level: 4 }], { steps: 0 }],
  ['no fee is paid if the company lacks the money', [{}, { balance: 4999 }], { steps: 0 }],
  ['no fee is due if it was paid for an earlier try', [{}, { balance: 0, check_ride_paid_ratings: '[1]' }], { steps: 3 }],
  ['no fee is paid if the company has no hub', [{}, {}, []], { steps: 0 }],
  ['no fee is paid if another check ride is under way', [{}, { check_ride_status: riding }], { steps: 0, token: 'other' }],
])(
  'a player who applies for a check ride pays the fee at most once, and only if the conditions are met (%s)',
  async (_, application, outcome) => {
    expect(await apply(...application)).toMatchObject(outcome);
  },
);

test('if the server confirms the fee for a check ride just as the player applies again, only one check ride starts', async () => {
  const user = castPartialObject<UserStatusRow>({
    level: 5,
    balance: 6000,
    pilot_rating_index: 0,
    check_ride_paid_ratings: '[1]',
  });
  const startCheckRide = () => new Promise((resolve) => setTimeout(resolve, 20));
  const page = await loadPage({ user }, { checkRidePay: fee, checkRideOffer: success({ offer }), startCheckRide });
  const { applyForCheckRide, requestPaidCheckRide } = await import('./applyForCheckRide.ts');
  const [, multi] = RATING_DEFS;
  page.usePlayerStore.setState({ hubIcaos: ['RKPU'] });
  await Promise.all([requestPaidCheckRide(1), multi && applyForCheckRide(multi)]);
  expect(page.takeCalls().filter(([member]) => member === 'startCheckRide')).toHaveLength(1);
});
