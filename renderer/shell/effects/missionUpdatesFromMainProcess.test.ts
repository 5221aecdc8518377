import { expect, test } from 'vitest';
import type { MaintenanceState } from '../../../bridge/serverShutdownAndFlightPay.ts';
import type { EmailRow } from '../../../rules/records/mail.ts';
import type { ActiveMission } from '../../../rules/records/mission.ts';
import type { UserStatusRow } from '../../../rules/records/player.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

const flight = { id: 'm', token: 't', departure: 'RKSI', arrival: 'RJTT', missionType: 'PAX' } as ActiveMission;
const checkRide = { ...flight, isCheckRide: true } as ActiveMission;
const riding = JSON.stringify({ status: 'ACTIVE', mission: { offerToken: 't' } });

/** Loads a page whose save contains this mission in flight. */
const fly = async (mission: ActiveMission | null, answers: Parameters<typeof loadPage>[1] = {}) => {
  const listeners = new Map<string, (news: unknown) => unknown>();
  const subscribe = (member: string) => (listener: unknown) => {
    listeners.set(member, listener as (news: unknown) => unknown);
    return () => listeners.delete(member);
  };
  const members = [
    'onMissionAcceptanceState',
    'onDurableGameplayCompleted',
    'onCheckRideGrantCompleted',
    'onMissionCheckpointRequested',
    'onMaintenanceState',
  ];
  const stored = { active_mission_json: mission && JSON.stringify(mission), active_mission_phase: 'IN_FLIGHT' } as const;
  const user = { ...stored, check_ride_status: mission?.isCheckRide ? riding : null, balance: 1, reputation: 20 };
  const page = await loadPage(
    { user: castPartialObject<UserStatusRow>(user) },
    {
      ...Object.fromEntries(members.map((member) => [member, subscribe(member)])),
      missionAcceptanceStatus: () => Promise.reject(new Error('OFFLINE')),
      getMaintenanceState: () => Promise.reject(new Error('OFFLINE')),
      ...answers,
    },
  );
  const { followMissions } = await import('./missionUpdatesFromMainProcess.ts');
  const { leaveGameAtShutdown } = await import('./serverShutdown.ts');
  const { useSignInStatus } = await import('../signIn/useSignInStatus.ts');
  useSignInStatus.setState({ state: 'ready' });
  const stops = [followMissions(), leaveGameAtShutdown()];
  return {
    ...page,
    useSignInStatus,
    ...(await import('../../state/useGameEntryStatus.ts')),
    receive: (member: string, news: object) => listeners.get(member)?.(news),
    stop: () => {
      for (const stop of stops) stop();
      return listeners.size;
    },
  };
};

const economy = { balance: 5 };
const isReady = { ready: true, requested: true, settlement: { net_earned: 1 } };

test.each([
  ['ends, because the player has given it up', flight, {}, { kind: 'LEASE_ABANDON', offerToken: 't', result: {} }, true],
  [
    'goes on, because the player has given up another mission',
    flight,
    {},
    { kind: 'LEASE_ABANDON', offerToken: 'x', result: {} },
    false,
  ],
  ['goes on, because it is already priced', flight, isReady, { kind: 'LEASE_ABANDON', offerToken: 't', result: {} }, false],
  [
    'ends, because its contract was given back',
    { ...flight, isCompetitive: true, competitiveContractId: 'c' },
    {},
    { kind: 'COMPETITIVE_ABANDON', contractId: 'c', result: {} },
    true,
  ],
  [
    'goes on, because an earlier contract was given back',
    flight,
    {},
    { kind: 'COMPETITIVE_ABANDON', contractId: 'c', result: {} },
    false,
  ],
  ['goes on, because a crash report only updates the balance', flight, {}, { kind: 'MISSION_CRASH', result: { economy } }, false],
])('when the server reports the end of a mission, the active mission %s', async (_, mission, settlementPrep, news, isOver) => {
  const { useMissionStore, usePlayerStore, receive, stop } = await fly(mission as ActiveMission);
  useMissionStore.setState((state) => ({ settlementPrep: { ...state.settlementPrep, ...settlementPrep } as never }));
  receive('onDurableGameplayCompleted', news);
  expect(useMissionStore.getState().activeMission === null).toBe(isOver);
  // When an ordinary mission is given up, the page itself subtracts a point of reputation. For a contract, the server does.
  const reputation = isOver && news.kind === 'LEASE_ABANDON' ? 19 : 20;
  expect(usePlayerStore.getState()).toMatchObject(news.kind === 'MISSION_CRASH' ? economy : { balance: 1, reputation });
  expect(stop()).toBe(0);
});

test.each([
  { kind: 'MISSION_CRASH', result: { economy, competitive: { contract_id: 'c', contract: null } } },
  { kind: 'COMPETITIVE_ABANDON', contractId: 'c', result: { contract_id: 'c', contract: null } },
])('the contract of a crashed or abandoned mission disappears from the contract board ($kind)', async (news) => {
  const { receive } = await fly(null);
  const { useCompetitiveContractStore: board } = await import('../../contracts/competitiveContractStore.ts');
  board.setState({ contracts: ['b', 'c'].map((contract_id) => ({ contract_id })) as never });
  receive('onDurableGameplayCompleted', news);
  expect(board.getState().contracts).toEqual([{ contract_id: 'b' }]);
});

test('after a request to accept a mission, other missions are blocked only until the server answers, even if the answer is unreadable', async () => {
  const { useMissionStore, receive, events } = await fly(null);
  const accept = (state: string, more = {}) => receive('onMissionAcceptanceState', { state, missionId: 'm', ...more });
  const read = useMissionStore.getState;
  accept('PENDING');
  expect(read().acceptanceInFlightId).toBe('m');
  accept('ACCEPTED', { missionJson: '{' });
  expect(read()).toMatchObject({ acceptanceInFlightId: null, activeMission: null });
  accept('PENDING');
  accept('FAILED');
  expect(read().acceptanceInFlightId).toBeNull();
  accept('ACCEPTED', { missionJson: JSON.stringify(flight) });
  expect(read().activeMission).toMatchObject(flight);
  expect(events).toEqual(['wl:email-added', 'wl:mission-accepted', 'wl:email-added']);
});

test("if accepting a mission fails, a message tells the player, unless the mission's offer is on the screen", async () => {
  const { receive } = await fly(null);
  const { useWishOutcomes } = await import('../../state/wishOutcomes.ts');
  const { showOffer } = await import('../../state/missionTab.ts');
  const { useTabs } = await import('../../state/tabsAndSubScreens.ts');
  const fail = () => receive('onMissionAcceptanceState', { state: 'FAILED', missionId: 'm', code: 'OFFER_EXPIRED' });
  showOffer('m');
  useTabs.setState({ shown: 'mission' });
  fail();
  expect(useWishOutcomes.getState().news).toEqual([]);
  useTabs.setState({ shown: 'shop' });
  fail();
  expect(useWishOutcomes.getState().news).toHaveLength(1);
});

test.each([
  ['t', null],
  ['x', checkRide],
])('a rating for offer "%s" ends the check ride of offer "t" only if the two offers are the same', async (offerToken, left) => {
  const { useMissionStore, usePlayerStore, receive, takeCalls } = await fly(checkRide);
  const granted = { offerToken, result: { economy, pilot_rating_index: 2 } };
  receive('onCheckRideGrantCompleted', granted);
  receive('onCheckRideGrantCompleted', granted);
  const mails = takeCalls().filter(([member]) => member === 'add');
  // The page was told of the rating twice, and added a mail each time. The main process stores only one mail for each
  // `delete_trigger`.
  expect(new Set(mails.map(([, mail]) => (mail as EmailRow).delete_trigger))).toEqual(new Set([`check-ride:${offerToken}`]));
  expect(usePlayerStore.getState()).toMatchObject({ balance: 5, pilotRatingIndex: 2, pilotRatingUnlockLevel: 2 });
  expect(usePlayerStore.getState().checkRideStatus === null).toBe(left === null);
  expect(useMissionStore.getState().activeMission).toEqual(left && expect.objectContaining(left));
});

test("saving the flight before the program ends doesn't stop the clock that counts the flying time", async () => {
  let answer: unknown = true;
  const { useMissionStore, useSignInStatus, receive, takeCalls } = await fly(flight, { saveActiveMission: async () => answer });
  const save = () => receive('onMissionCheckpointRequested', {});
  const { countXpTime, changeProgress } = useMissionStore.getState();
  changeProgress('rewardTiming', { xpTiming: { started: true, elapsedSec: 9, settledSec: null } });
  countXpTime(true, false);
  await save();
  const [, , , progress] = takeCalls().find(([member]) => member === 'saveActiveMission') as string[];
  const saved = JSON.parse(progress ?? '').rewardTiming.xpTiming;
  expect(saved).toMatchObject({ started: true, settledSec: null });
  countXpTime(true, false);
  expect(useMissionStore.getState().rewardTiming.xpTiming?.elapsedSec).toBeGreaterThan(saved.elapsedSec);
  answer = false;
  await expect(save()).rejects.toThrow('MISSION_CHECKPOINT_REJECTED');
  // While another account signs in, the save might already belong to that account, so nothing is written.
  useSignInStatus.setState({ state: 'checking' });
  await save();
});

test('when the server shuts down, the player returns to the title screen', async () => {
  const { useMissionStore, usePlayerStore, useGameEntryStatus, receive, replaceSave } = await fly(flight);
  const tell = (sequence: number, state: Partial<MaintenanceState>) =>
    receive('onMaintenanceState', { sequence, phase: 'announcing', result: null, ...state });
  const read = () => [useGameEntryStatus.getState().isStarted, useGameEntryStatus.getState().isMaintenanceBlocked];
  useGameEntryStatus.setState({ isStarted: true });
  tell(3, { result: { kind: 'cancelled', cash: 0, xp: 0, progressRatio: null, offerToken: 't' } });
  expect(useMissionStore.getState().activeMission).toMatchObject(flight);
  tell(2, { phase: 'blocked' });
  expect(read()).toEqual([true, false]);
  replaceSave({ user: castPartialObject<UserStatusRow>({ active_mission_json: null, balance: 8 }) });
  tell(3, { phase: 'blocked', result: { kind: 'mission', cash: 7, xp: 0, progressRatio: 1, offerToken: 't' } });
  expect(usePlayerStore.getState().balance).toBe(8);
  expect(read()).toEqual([false, true]);
  expect(useMissionStore.getState().activeMission).toBeNull();
  tell(4, {});
  expect(read()).toEqual([false, false]);
});
