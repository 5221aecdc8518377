import { expect, test } from 'vitest';
import type { MaintenanceState } from '../../../bridge/serverShutdown.ts';
import type { EmailRow } from '../../../rules/records/mail.ts';
import type { ActiveMission } from '../../../rules/records/mission.ts';
import type { UserStatusRow } from '../../../rules/records/player.ts';
import { loadPage, partly } from '../../state/testPage.ts';

const flight = { id: 'm', token: 't', departure: 'RKSI', arrival: 'RJTT', missionType: 'PAX' } as ActiveMission;
const checkRide = { ...flight, isCheckRide: true } as ActiveMission;
const riding = JSON.stringify({ status: 'ACTIVE', mission: { offerToken: 't' } });

/** In the middle of this mission. */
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
    { user: partly<UserStatusRow>(user) },
    {
      ...Object.fromEntries(members.map((member) => [member, subscribe(member)])),
      missionAcceptanceStatus: () => Promise.reject(new Error('OFFLINE')),
      getMaintenanceState: () => Promise.reject(new Error('OFFLINE')),
      ...answers,
    },
  );
  const { followMissions } = await import('./missionNews.ts');
  const { followServerMaintenance } = await import('./serverShutdown.ts');
  const { useAccountGate } = await import('../signIn/useAccountGate.ts');
  useAccountGate.setState({ state: 'ready' });
  const stops = [followMissions(), followServerMaintenance()];
  return {
    ...page,
    useAccountGate,
    ...(await import('../../state/useGameEntry.ts')),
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
  ['a lease is given back', flight, {}, { kind: 'LEASE_ABANDON', offerToken: 't', result: {} }, true],
  ['the lease of another flight is given back', flight, {}, { kind: 'LEASE_ABANDON', offerToken: 'x', result: {} }, false],
  [
    'a lease is given back, but the flight is paid',
    flight,
    isReady,
    { kind: 'LEASE_ABANDON', offerToken: 't', result: {} },
    false,
  ],
  [
    'a contract is given back',
    { ...flight, isCompetitive: true, competitiveContractId: 'c' },
    {},
    { kind: 'COMPETITIVE_ABANDON', contractId: 'c', result: {} },
    true,
  ],
  ['a contract from before is given back', flight, {}, { kind: 'COMPETITIVE_ABANDON', contractId: 'c', result: {} }, false],
  ['a crash is settled', flight, {}, { kind: 'MISSION_CRASH', result: { economy } }, false],
])('when %s', async (_, mission, settlementPrep, news, isOver) => {
  const { useMissionStore, usePlayerStore, receive, stop } = await fly(mission as ActiveMission);
  useMissionStore.setState((state) => ({ settlementPrep: { ...state.settlementPrep, ...settlementPrep } as never }));
  receive('onDurableGameplayCompleted', news);
  expect(useMissionStore.getState().activeMission === null).toBe(isOver);
  // The server has booked what giving up costs; a contract's answer brings it along.
  const reputation = isOver && news.kind === 'LEASE_ABANDON' ? 19 : 20;
  expect(usePlayerStore.getState()).toMatchObject(news.kind === 'MISSION_CRASH' ? economy : { balance: 1, reputation });
  expect(stop()).toBe(0);
});

test.each([
  { kind: 'MISSION_CRASH', result: { economy, competitive: { contract_id: 'c', contract: null } } },
  { kind: 'COMPETITIVE_ABANDON', contractId: 'c', result: { contract_id: 'c', contract: null } },
])('the contract of $kind leaves the board', async (news) => {
  const { receive } = await fly(null);
  const { useCompetitiveContractStore: board } = await import('../../contracts/competitiveContractStore.ts');
  board.setState({ contracts: ['b', 'c'].map((contract_id) => ({ contract_id })) as never });
  receive('onDurableGameplayCompleted', news);
  expect(board.getState().contracts).toEqual([{ contract_id: 'b' }]);
});

test('an acceptance holds the lock until it is over, readable or not', async () => {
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

test('an acceptance that fails long after the click is told wherever the player is, unless he looks at the offer', async () => {
  const { receive } = await fly(null);
  const { useLateNews } = await import('../../state/lateNews.ts');
  const { showOffer } = await import('../../state/missionTab.ts');
  const { useTabs } = await import('../../state/tabs.ts');
  const fail = () => receive('onMissionAcceptanceState', { state: 'FAILED', missionId: 'm', code: 'OFFER_EXPIRED' });
  showOffer('m');
  useTabs.setState({ shown: 'mission' });
  fail();
  expect(useLateNews.getState().news).toEqual([]);
  useTabs.setState({ shown: 'shop' });
  fail();
  expect(useLateNews.getState().news).toHaveLength(1);
});

test.each([
  ['t', null],
  ['x', checkRide],
])('a rating that is granted for the check ride %s', async (offerToken, left) => {
  const { useMissionStore, usePlayerStore, receive, takeCalls } = await fly(checkRide);
  const granted = { offerToken, result: { economy, pilot_rating_index: 2 } };
  receive('onCheckRideGrantCompleted', granted);
  receive('onCheckRideGrantCompleted', granted);
  const mails = takeCalls().filter(([member]) => member === 'add');
  // Whatever has the same key is written once.
  expect(new Set(mails.map(([, mail]) => (mail as EmailRow).delete_trigger))).toEqual(new Set([`check-ride:${offerToken}`]));
  expect(usePlayerStore.getState()).toMatchObject({ balance: 5, pilotRatingIndex: 2, pilotRatingUnlockLevel: 2 });
  expect(usePlayerStore.getState().checkRideStatus === null).toBe(left === null);
  expect(useMissionStore.getState().activeMission).toEqual(left && expect.objectContaining(left));
});

test('the flight is saved for the end of the program and for a shutdown of the server, and counts on when it goes on', async () => {
  let answer: unknown = true;
  const { useMissionStore, useAccountGate, receive, takeCalls } = await fly(flight, { saveActiveMission: async () => answer });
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
  // Another account signs in: by now the save may be his.
  useAccountGate.setState({ state: 'checking' });
  await save();
});

test('a shutdown of the server sends the player to the title; news that come late change nothing', async () => {
  const { useMissionStore, useGameEntry, receive, replaceSave } = await fly(flight);
  const tell = (sequence: number, state: Partial<MaintenanceState>) =>
    receive('onMaintenanceState', { sequence, phase: 'announcing', result: null, ...state });
  const read = () => [useGameEntry.getState().isStarted, useGameEntry.getState().isMaintenanceBlocked];
  useGameEntry.setState({ isStarted: true });
  tell(3, { result: { kind: 'cancelled', cash: 0, xp: 0, progressRatio: null, offerToken: 't' } });
  expect(useMissionStore.getState().activeMission).toMatchObject(flight);
  tell(2, { phase: 'blocked' });
  expect(read()).toEqual([true, false]);
  replaceSave({ user: partly<UserStatusRow>({ active_mission_json: null }) });
  tell(3, { phase: 'blocked', result: { kind: 'mission', cash: 0, xp: 0, progressRatio: 1, offerToken: 't' } });
  expect(read()).toEqual([false, true]);
  expect(useMissionStore.getState().activeMission).toBeNull();
  tell(4, {});
  expect(read()).toEqual([false, false]);
});
