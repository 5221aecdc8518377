import { beforeEach, expect, test, vi } from 'vitest';
import { competitiveClaimToMission } from '../../rules/missions/missionFromClaimedContract.ts';
import { exampleContract } from '../../rules/missions/testContract.ts';
import type { CompetitiveClaim } from '../../rules/records/competitiveContracts.ts';
import type { AuthorityPhase } from '../../rules/records/server/connection.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

const start = Date.parse('2026-11-01T12:00:00Z');
beforeEach(() => void vi.useFakeTimers({ now: start }));

const claim = castPartialObject<CompetitiveClaim>({
  contract: { ...exampleContract, status: 'CLAIMED' },
  claim_request_id: 'r1',
  token: 'claimed',
  claimed_aircraft_instance_id: 'plane',
  departure_deadline_at: '2026-11-01T12:30:00Z',
  base_reward_override: 9000,
  started_at: null,
});
const started = { ...claim, started_at: '2026-11-01T12:01:00Z' };
const mission = competitiveClaimToMission(claim, 7);

/** Returns a mock that gives these answers one after the other, and then repeats the last one. */
const answering = (...answers: unknown[]) => {
  const answer = vi.fn(() => Promise.resolve(answers.length > 1 ? answers.shift() : answers[0]));
  return answer;
};

const openTab = async ({
  at = 'ELSE',
  active = true,
  phase = 'READY',
  ...answers
}: { at?: string; active?: boolean; phase?: AuthorityPhase } & Record<string, unknown>) => {
  const page = await loadPage(null, answers as Record<string, () => unknown>);
  const { useAuthorityStore } = await import('../state/serverAndSimulatorStatus.ts');
  const { useMissionTab } = await import('../state/missionTab.ts');
  const parked = { id: 7, server_instance_id: 'plane', parked_icao: mission.departure };
  const aircraft = [castPartialObject<ReturnType<typeof page.usePlayerStore.getState>['aircraft'][number]>(parked)];
  page.usePlayerStore.setState({ aircraft, currentAirportIcao: at });
  page.useMissionStore.setState({ activeMission: active ? mission : null });
  useAuthorityStore.setState({ status: castPartialObject({ phase }) });
  (await import('./claimedContract.ts')).watchClaimedContract();
  const { useMissionStore, events } = page;
  return {
    ...page,
    events,
    isStarted: () => Boolean(useMissionStore.getState().activeMission?.competitiveStartedAt),
    useMissionTab,
  };
};

test('a claimed contract begins once the player is at its departure airport, even if the first request fails', async () => {
  const competitiveContractStart = answering({ ok: false, retryable: true }, { ok: true, data: started });
  const { usePlayerStore, isStarted } = await openTab({ competitiveContractStart });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(competitiveContractStart).not.toHaveBeenCalled();
  usePlayerStore.setState({ currentAirportIcao: mission.departure });
  await vi.advanceTimersByTimeAsync(9_999);
  expect(isStarted()).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(isStarted()).toBe(true);
  expect(competitiveContractStart).toHaveBeenCalledTimes(2);
});

test('a claimed contract doesn’t begin while the server can’t be reached, and the player is told why', async () => {
  const { isStarted } = await openTab({
    competitiveContractStart: answering({ ok: true, data: started }),
    at: mission.departure,
    phase: 'SYNC_ERROR',
  });
  const { useAuthorityStore } = await import('../state/serverAndSimulatorStatus.ts');
  const { useUnsavedFlightState } = await import('../flight/unsavedFlightState.ts');
  expect(useUnsavedFlightState.getState().departureError).toEqual({ textKey: 'mas_departure_server_away' });
  useAuthorityStore.setState({ status: castPartialObject({ phase: 'READY' }) });
  await vi.advanceTimersByTimeAsync(0);
  expect([isStarted(), useUnsavedFlightState.getState().departureError]).toEqual([true, null]);
});

test('if the server refuses to begin a contract, the page asks again only when the aircraft’s status has changed', async () => {
  const competitiveContractStart = answering({ ok: false, retryable: false });
  const { usePlayerStore } = await openTab({ competitiveContractStart, at: mission.departure });
  await vi.advanceTimersByTimeAsync(60_000);
  usePlayerStore.setState({ balance: 5 });
  expect(competitiveContractStart).toHaveBeenCalledTimes(1);
  usePlayerStore.setState(({ aircraft }) => ({ aircraft: aircraft.map((each) => ({ ...each, status: '대기중' as const })) }));
  expect(competitiveContractStart).toHaveBeenCalledTimes(2);
});

test('after its deadline, a claimed contract stays the active mission until the server confirms that the claim has ended', async () => {
  const claims = [{ ok: false }, { ok: true, data: { claim } }, { ok: true, data: { claim: null } }];
  const { useMissionStore, events } = await openTab({ competitiveActiveClaim: answering(...claims) });
  await vi.advanceTimersByTimeAsync(30 * 60_000 + 10_000);
  expect(useMissionStore.getState().activeMission).not.toBeNull();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(useMissionStore.getState().activeMission).toBeNull();
  expect(events).toContain('wl:competitive-claim-timeout');
});

test('if the game has lost a claimed contract, the server’s copy becomes the active mission again', async () => {
  const competitiveActiveClaim = answering({ ok: true, data: { claim } });
  const { useMissionStore, useMissionTab } = await openTab({ active: false, competitiveActiveClaim });
  await vi.advanceTimersByTimeAsync(0);
  expect(useMissionStore.getState()).toMatchObject({ activeMission: { id: mission.id }, acceptanceInFlightId: null });
  expect(useMissionTab.getState()).toMatchObject({ screen: 'active', board: 'competitive' });
  useMissionStore.setState({ activeMission: null });
  await vi.advanceTimersByTimeAsync(0);
  expect(competitiveActiveClaim).toHaveBeenCalledTimes(1);
});

test.each<[string, object, object]>([
  ['the answer to the claim got lost', { ok: false, code: 'NETWORK_ERROR', retryable: true }, {}],
  ['the mission could not be saved at first', { ok: true, data: claim }, { saveActiveMission: answering(false, true) }],
])('a claimed contract becomes the active mission even if a first attempt fails (%s)', async (_, answer, answers) => {
  const { useMissionStore } = await openTab({
    active: false,
    ...answers,
    competitiveContractClaim: answering(answer),
    competitiveActiveClaim: answering({ ok: true, data: { claim: null } }, { ok: false }, { ok: true, data: { claim } }),
  });
  const { claimContractForCompany } = await import('./claimContractForCompany.ts');
  await vi.advanceTimersByTimeAsync(60_000);
  const place = { name: '', lat: 0, lon: 0 };
  const claiming = claimContractForCompany(exampleContract, 7, [
    { icao: 'RKSI', ...place },
    { icao: 'RJTT', ...place },
  ]);
  await vi.advanceTimersByTimeAsync(0);
  expect(await claiming).toEqual({ kind: 'unanswered' });
  expect(useMissionStore.getState().activeMission).toBeNull();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(useMissionStore.getState().activeMission).toMatchObject({ id: mission.id, token: 'claimed' });
});

test.each<[string, object, boolean]>([
  ['the board shows the contract as taken', { ok: false, code: 'NETWORK_ERROR', retryable: true }, true],
  ['the next claim is refused', { ok: false, code: 'MISSION_IN_PROGRESS', retryable: false }, false],
])(
  'if the server books a claim late, the contract still becomes the active mission (the page notices when %s)',
  async (_, answer, isTaken) => {
    const { useMissionStore } = await openTab({
      active: false,
      competitiveContractClaim: answering(answer),
      competitiveActiveClaim: answering(
        { ok: true, data: { claim: null } },
        { ok: true, data: { claim: null } },
        { ok: true, data: { claim } },
      ),
    });
    const { claimContractForCompany } = await import('./claimContractForCompany.ts');
    const { useCompetitiveContractStore } = await import('./competitiveContractStore.ts');
    const board = useCompetitiveContractStore.getState();
    board.replaceSnapshot([{ ...exampleContract, status: 'AVAILABLE' }]);
    await vi.advanceTimersByTimeAsync(60_000);
    const place = { icao: 'RKSI', name: '', lat: 0, lon: 0 };
    const claimIt = async () => {
      const claiming = claimContractForCompany({ ...exampleContract, status: 'AVAILABLE' }, 7, [place, place]);
      await vi.advanceTimersByTimeAsync(60_000);
      await claiming;
    };
    await claimIt();
    expect(useMissionStore.getState().activeMission).toBeNull();
    if (isTaken)
      board.receiveGlobalEvent({ type: 'competitive_contract_claimed', payload: { contract_id: exampleContract.contract_id } });
    else await claimIt();
    await vi.advanceTimersByTimeAsync(0);
    expect(useMissionStore.getState().activeMission).toMatchObject({ id: mission.id });
  },
);
