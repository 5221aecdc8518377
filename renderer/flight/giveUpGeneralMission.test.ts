import { expect, test } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

const mission = castPartialObject<ActiveMission>({ id: 'm', token: 't', selectedAircraftId: 7 });
const done = { ok: true, data: {} };
const refused = (rule: string) => ({ ok: false, code: 'CONFLICT', message: JSON.stringify({ code: rule }), retryable: false });
const unanswered = { ok: false, code: 'NETWORK_ERROR', retryable: true };

test.each<[string, object, string | null, boolean, boolean]>([
  ['an owned aircraft', done, null, false, true],
  ['an owned aircraft while the server is away', unanswered, null, false, true],
  ['a leased aircraft', done, '2026-02-01', false, true],
  ['a leased aircraft that the server doesn’t know', refused('INVALID_OFFER'), '2026-02-01', false, true],
  ['a leased aircraft while the server is away', unanswered, '2026-02-01', false, false],
  ['an owned aircraft whose landing the server is pricing', unanswered, null, true, false],
  ['an owned aircraft whose landing the server has priced', refused('OFFER_ALREADY_SETTLED'), null, true, false],
])('a mission that is given up ends exactly once (aircraft: %s)', async (_, answer, lease_due_at, requested, isOverAtOnce) => {
  const page = await loadPage(
    {
      user: castPartialObject<UserStatusRow>({ reputation: 20, active_mission_json: JSON.stringify(mission) }),
      aircraft: [castPartialObject<OwnedAircraftRow>({ id: 7, parked_icao: 'RKPU', lease_due_at })],
    },
    { missionLeaseAbandon: () => Promise.resolve(answer) },
  );
  const { usePlayerStore, useMissionStore, takeCalls } = page;
  const { giveUpGeneralMission, endGivenUpMission } = await import('./giveUpGeneralMission.ts');
  useMissionStore.setState(({ settlementPrep }) => ({ settlementPrep: { ...settlementPrep, requested } }));
  takeCalls();
  const ended: unknown[] = [];
  const outcome = () => [useMissionStore.getState().activeMission === null, usePlayerStore.getState().reputation, ended.length];
  await giveUpGeneralMission(mission, () => ended.push(useMissionStore.getState().activeMission));
  expect(takeCalls()).toContainEqual(['missionLeaseAbandon', 't', 7]);
  expect(outcome()).toEqual(isOverAtOnce ? [true, 19, 1] : [false, 20, 0]);
  endGivenUpMission('t');
  expect(outcome()).toEqual([true, 19, 1]);
});
