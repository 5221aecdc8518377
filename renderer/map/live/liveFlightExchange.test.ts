import { expect, test, vi } from 'vitest';
import type { ActiveMission, CrewSnapshot } from '../../../rules/records/mission.ts';
import type { HiredEmployee } from '../../../rules/records/staff.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

const pilot = castPartialObject<HiredEmployee>({
  hired_id: 8,
  role: 'PILOT',
  name: 'Lee',
  grade: 'SR',
  current_level: 12,
  enhancement_tier: 2,
});
const seated = { ...pilot, hired_id: 9, name: 'Park', assigned_aircraft_id: 4, pilot_slot: 'COPILOT' } as const;
const mission = castPartialObject<ActiveMission>({
  departure: 'RKSI',
  arrival: 'RJTT',
  missionType: 'PAX',
  selectedAircraftId: 4,
  listedReward: 1200,
});
const crew = (state: CrewSnapshot['state'], copilotHiredId: number | null) => ({
  crewSnapshot: castPartialObject<CrewSnapshot>({ state, copilotHiredId }),
});

test.each([
  ['the chosen pilot', { copilotHiredId: 8 }, 'Lee'],
  ['nobody when none was chosen', { copilotHiredId: null }, undefined],
  ['the copilot assigned to the aircraft of an older mission', {}, 'Park'],
  ['the pilot who departed, not the one assigned now', crew('CONFIRMED', 8), 'Lee'],
  ['nobody when the player departed alone', crew('CONFIRMED', null), undefined],
  ['nobody while the crew is uncertain', crew('SYNC_REQUIRED', 8), undefined],
  ['nobody on a check ride', { isCheckRide: true }, undefined],
])('other players see the name of the copilot who is flying with the player (shown: %s)', async (_rule, part, name) => {
  await loadPage(null);
  const { liveFlightDetails } = await import('./liveFlightExchange.ts');
  expect(liveFlightDetails({ ...mission, ...castPartialObject<ActiveMission>(part) }, 3, [pilot, seated])?.copilot?.name).toBe(
    name,
  );
});

test('an invalid level or reward isn’t sent to other players', async () => {
  await loadPage(null);
  const { liveFlightDetails } = await import('./liveFlightExchange.ts');
  expect(liveFlightDetails({ ...mission, listedReward: 1200.5 }, 0, [])).toMatchObject({
    captain_level: null,
    listed_reward: null,
  });
});

/** Starts `exchangeLiveFlights` in a page whose events the test sends itself. */
const follow = async () => {
  const page = await loadPage(null);
  const [onLiveFrame, onConnectionState] = [vi.fn(), vi.fn()];
  const shared: unknown[][] = [];
  vi.stubGlobal('window', {
    ...window,
    globalEventsAPI: {
      onLiveFrame,
      onConnectionState,
      setPlayerMissionActive: (...flight: unknown[]) => shared.push(flight),
    },
  });
  const { exchangeLiveFlights } = await import('./liveFlightExchange.ts');
  const { useLiveMapStore } = await import('./liveMapStore.ts');
  const { useAuthorityStore } = await import('../../state/serverAndSimulatorStatus.ts');
  const setPhase = (phase: string) => useAuthorityStore.setState({ status: castPartialObject({ phase: phase as 'READY' }) });
  setPhase('READY');
  exchangeLiveFlights();
  const [receive, tellConnection] = [onLiveFrame.mock.lastCall?.[0], onConnectionState.mock.lastCall?.[0]];
  return { ...page, receive, tellConnection, takeShared: () => shared.splice(0), useLiveMapStore, setPhase };
};

test('the page shares each change of the player’s flight with other players exactly once', async () => {
  const { useMissionStore, takeShared, setPhase } = await follow();
  expect(takeShared()).toEqual([[false, null, null]]);
  useMissionStore.setState({ activeMission: mission, phase: 'IN_FLIGHT' });
  useMissionStore.setState({ flightTrail: [[1, 2]] });
  expect(takeShared()).toEqual([[true, { dep_icao: 'RKSI', arr_icao: 'RJTT' }, expect.objectContaining({ source: 'general' })]]);
  setPhase('OFFLINE');
  expect(takeShared()).toEqual([[false, null, null]]);
});

test('the page keeps the flights of other players only while the map shows them', async () => {
  const { receive, tellConnection, useLiveMapStore, setPhase } = await follow();
  const live = useLiveMapStore.getState();
  const seen = () => Object.keys(useLiveMapStore.getState().users).length;
  const arrive = () => receive({ kind: 'live_users_snapshot', self_user_id: 1, cursor: 9, users: [{ user_id: 2 }] });
  live.setSubscriptionActive(true);
  arrive();
  expect(seen()).toBe(0);
  live.setEnabled(true);
  arrive();
  expect(seen()).toBe(0);
  live.setSubscriptionActive(true);
  arrive();
  expect(seen()).toBe(1);
  tellConnection({ connected: false });
  expect(useLiveMapStore.getState()).toMatchObject({ users: {}, cursor: 0, enabled: true, subscriptionActive: true });
  arrive();
  setPhase('OFFLINE');
  expect(useLiveMapStore.getState()).toMatchObject({ users: {}, enabled: false, subscriptionActive: false });
});
