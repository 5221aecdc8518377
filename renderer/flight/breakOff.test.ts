import { expect, test } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { loadPage, partly } from '../state/testPage.ts';

const mission = partly<ActiveMission>({ id: 'm', token: 't', selectedAircraftId: 7 });
const told = ['missionLeaseAbandon', 't', 7];

test.each<[string, string | null, boolean, boolean, number, boolean]>([
  ['an own aircraft', null, true, true, 19, false],
  ['an own aircraft while the server is away', null, false, true, 19, false],
  ['a leased aircraft', '2026-02-01', true, true, 19, false],
  ['a leased aircraft that the server keeps', '2026-02-01', false, false, 20, false],
  ['an own aircraft whose landing the server is pricing', null, false, false, 20, true],
])('a mission on %s is broken off with the server knowing, once', async (_, lease_due_at, ok, isOver, reputation, requested) => {
  const { usePlayerStore, useMissionStore, takeCalls } = await loadPage(
    {
      user: partly<UserStatusRow>({ reputation: 20 }),
      aircraft: [partly<OwnedAircraftRow>({ id: 7, parked_icao: 'RKPU', lease_due_at })],
    },
    { missionLeaseAbandon: () => Promise.resolve({ ok }) },
  );
  const { breakOffMission } = await import('./breakOff.ts');
  useMissionStore.setState(({ settlementPrep }) => ({ settlementPrep: { ...settlementPrep, requested } }));
  takeCalls();
  expect(await breakOffMission(mission, () => true)).toBe(isOver);
  expect(takeCalls()).toEqual([told]);
  expect(usePlayerStore.getState().reputation).toBe(reputation);
});
