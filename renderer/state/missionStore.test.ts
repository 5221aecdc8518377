/*
 * Checks how the mission store restores, starts, advances and ends a mission, by loading a page
 * from a made-up save and then calling the store's actions. State is compared partially in most
 * cases, so a test names just the fields it is about. Calls to the main process are recorded, and
 * taking the record empties it, so the point at which a test takes it decides which calls it sees.
 * Tests that need different saves or starting conditions load a page anew, because the store reads
 * the save when its module loads.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createMissionXpTiming } from '../../rules/flight/flightTimeEarningXp.ts';
import type { CompetitiveClaim } from '../../rules/records/competitiveContracts.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { FlightValidation, ServerSettlement, StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { initialMissionProgressJson } from './missionProgress.ts';
import type { PlannedRoute } from './missionStoreTypes.ts';
import { castPartialObject, loadPage } from './testStoresFilledFromSave.ts';

/**
 * The clock stands still at this time unless a test advances it, so times derived from it can be
 * compared exactly, such as a checkpoint at the present time or a grace that began 600 seconds
 * ago.
 */
const now = Date.UTC(2026, 0, 1);
beforeEach(() => void vi.useFakeTimers({ now }));

/**
 * The token matters as much as the id: check rides, prices and stored missions are matched by it.
 * The two airports serve as the route that a flight plan must have, and as the pair that the
 * second leg swaps.
 */
const flight = castPartialObject<ActiveMission>({ id: 'm', token: 't', departure: 'RKSI', arrival: 'RJTT', missionType: 'PAX' });
/**
 * Carries an aircraft id so that the restore test can show that this field is dropped from the
 * active mission.
 */
const checkRide = { ...flight, isCheckRide: true, selectedAircraftId: 7, copilotHiredId: 1 };
/**
 * The extra columns are spread last, so a case can add stored progress or a check ride status, or
 * override the mission and phase.
 */
const saved = (mission: ActiveMission, phase: MissionPhase, columns: Partial<UserStatusRow> = {}) => ({
  user: castPartialObject<UserStatusRow>({
    active_mission_json: JSON.stringify(mission),
    active_mission_phase: phase,
    ...columns,
  }),
});
/**
 * A check ride is restored or begun only while this status names its own token. With "other" or
 * with broken JSON, the mission is dropped.
 */
const status = (offerToken: string) => JSON.stringify({ status: 'ACTIVE', mission: { offerToken } });
const settlement = castPartialObject<ServerSettlement>({ net_earned: 5000 });
/** The stored progress of a landed flight that an earlier version of the game had wrongly set back to "IDLE". */
const takenBack = JSON.stringify({ settlementPrep: { requested: true }, aiProgressBlockedByInvalidResume: true });

// A mission saved as "IDLE" needs no validation after start-up, while one saved in "INTER_STOP"
// waits for it. A completed mission isn't restored, nor is one whose JSON is broken. The row with
// a requested settlement is saved as "IDLE" but comes back as "APPROACHING_ARRIVAL", because the
// request shows that the flight had landed.
test.each([
  [saved(flight, 'IDLE'), { activeMission: flight, phase: 'IDLE', startupRestorePending: false }],
  [saved(flight, 'INTER_STOP'), { activeMission: flight, phase: 'INTER_STOP', startupRestorePending: true }],
  [saved(flight, 'COMPLETED'), { activeMission: null, phase: 'IDLE', startupRestorePending: false }],
  [{ user: castPartialObject<UserStatusRow>({ active_mission_json: '{' }) }, { activeMission: null, phase: 'IDLE' }],
  [saved(flight, 'IDLE', { active_mission_progress_json: takenBack }), { phase: 'APPROACHING_ARRIVAL' }],
  [saved(checkRide, 'IN_FLIGHT', { check_ride_status: status('t') }), { phase: 'IN_FLIGHT' }],
  [saved(checkRide, 'IN_FLIGHT', { check_ride_status: status('other') }), { activeMission: null }],
  [saved(checkRide, 'IN_FLIGHT', { check_ride_status: '{' }), { activeMission: null }],
])('from the save %j the page restores the mission state %j', async (save, restored) => {
  const { useMissionStore, takeCalls } = await loadPage(save);
  const { activeMission } = useMissionStore.getState();
  expect(useMissionStore.getState()).toMatchObject(restored);
  // Some rows restore no mission. The empty object lets them pass this check too.
  expect(activeMission ?? {}).not.toHaveProperty('selectedAircraftId');
  // Restoring must only read. A write at page load could replace the stored mission before its
  // state has been validated.
  expect(takeCalls()).toEqual([]);
});

/**
 * The confirmation time is what a stored crash is compared with: a crash at 101 came after the
 * price was confirmed and is dropped, while one at 99 came before it and blocks the pay.
 */
const ready = { ready: true, settlement, confirmedAt: 100 };
const position = { lat: 1, lon: 2 };
// Further rules in these rows: a settlement marked ready without a price is requested again, and a
// ready one without a confirmation time outlasts the crash. A missing restart anchor is derived
// from the last validation, 5 + 60,000 = 60,005, but an explicit null stays null. The start of a
// descent below the climb limit is forgotten unless the state is latched. Paid time that wasn't
// stored is taken from the 900 elapsed seconds if the departure had been confirmed.
test.each<[StoredMissionProgress | null, object]>([
  [null, { aiProgressGate: { preflightGraceRemainingSec: 0 }, rewardTiming: { depGreenAt: null } }],
  [{ settlementPrep: { ready: true, settlement: null } }, { settlementPrep: { ready: false, requested: true } }],
  [
    { settlementPrep: ready, landingDetection: { crashDetected: true, crashDetectedAt: 101 } },
    { settlementPrep: { ready: true, settlement }, landingDetection: { crashDetected: false } },
  ],
  [
    { settlementPrep: ready, landingDetection: { crashDetected: true, crashDetectedAt: 99 } },
    {
      settlementPrep: { ready: false, settlement: null, blockedCode: 'FLIGHT_CRASHED' },
      landingDetection: { crashDetected: true },
    },
  ],
  [
    { settlementPrep: { ready: true, settlement }, landingDetection: { crashDetected: true, crashDetectedAt: 99 } },
    { settlementPrep: { ready: true }, landingDetection: { crashDetected: false } },
  ],
  [{ flightValidation: { lastValidatedAt: 5 } }, { flightValidation: { restartWindowAnchorAt: 60_005 } }],
  [
    { flightValidation: { lastValidatedAt: 5, restartWindowAnchorAt: null } },
    { flightValidation: { restartWindowAnchorAt: null } },
  ],
  [{ climbState: { belowSince: 5, latched: false } }, { climbState: { belowSince: null, latched: false } }],
  [{ climbState: { belowSince: 5, latched: true } }, { climbState: { belowSince: 5, latched: true } }],
  [
    { rewardTiming: { depGreenAt: 5 }, missionGForce: { elapsedSeconds: 900 } },
    { rewardTiming: { xpTiming: { started: true, elapsedSec: 900 } } },
  ],
])('mission progress that is stored as %j is restored as %j', async (progress, restored) => {
  // Null must stay null here. Turned into JSON, it would become the text "null" instead of an
  // empty column.
  const columns = { active_mission_progress_json: progress && JSON.stringify(progress) };
  const { useMissionStore } = await loadPage(saved(flight, 'IN_FLIGHT', columns));
  expect(useMissionStore.getState()).toMatchObject(restored);
});

test('a claimed contract becomes the active mission at once, and is removed again if the save refuses it', async () => {
  let answer: unknown = true;
  // Reads the answer at each call, so one page can go through a refusal, a rejected promise and a
  // success. The store must treat the first two alike.
  const saveActiveMission = () => (answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer));
  const { useMissionStore, takeCalls, events } = await loadPage(null, { saveActiveMission });
  const store = useMissionStore.getState();
  for (answer of [false, new Error('SAVE_SEALED')]) {
    const accepting = store.acceptMission(flight);
    // Checked before the promise is awaited: the mission is set in the same step that requests the
    // save, without waiting for the answer.
    expect(useMissionStore.getState().activeMission).toEqual(flight);
    expect(await accepting).toBe(false);
    expect(useMissionStore.getState().activeMission).toBeNull();
  }
  expect(events).toEqual([]);
  answer = true;
  // Drops the calls of the two failed attempts, so that the next check sees those of the
  // successful one alone.
  takeCalls();
  expect(await store.acceptMission(flight)).toBe(true);
  expect(takeCalls()).toEqual([['saveActiveMission', JSON.stringify(flight), 'IDLE', initialMissionProgressJson()]]);
  expect(events).toEqual(['wl:mission-accepted']);
  expect(await store.acceptMission({ ...flight, id: 'other' })).toBe(false);
  // Needs a page of its own. On the first page the active mission alone would cause the refusal,
  // whereas here it comes from the check ride having no matching status.
  expect(await loadPage(null).then((page) => page.useMissionStore.getState().acceptMission(checkRide))).toBe(false);
});

test("a new mission keeps the loaded flight plan only if the plan has the mission's route", async () => {
  const { useMissionStore } = await loadPage(null);
  const { setSbNavlog, setSbRouteInfo, acceptMission } = useMissionStore.getState();
  const plan = (routeArrival: string) => castPartialObject<PlannedRoute>({ routeDeparture: 'RKSI', routeArrival });
  for (const [arrival, waypoints] of [
    ['RJTT', [[1, 2]]],
    ['RKPC', null],
  ] as const) {
    // Without this, the second round would be refused because a mission is active. The flight plan
    // isn't touched by it.
    useMissionStore.setState({ activeMission: null });
    // The waypoints are derived from these fixes, but whether they survive is decided by the route
    // info set next: a plan to RJTT fits the mission, one to RKPC clears them.
    setSbNavlog([{ ident: '', lat: 1, lon: 2 }]);
    setSbRouteInfo(plan(arrival));
    await acceptMission(flight);
    expect(useMissionStore.getState().sbWaypoints).toEqual(waypoints);
  }
});

test("if a mission can't be saved, a newer mission that has replaced it meanwhile stays active", async () => {
  // Keeps the save unanswered until the test calls this, which leaves time to replace the mission
  // in between.
  let refuse = (_: boolean): void => undefined;
  const saveActiveMission = () => new Promise<boolean>((resolve) => (refuse = resolve));
  const { useMissionStore } = await loadPage(null, { saveActiveMission });
  const accepting = useMissionStore.getState().acceptMission(flight);
  const newer = { ...flight, id: 'newer' };
  useMissionStore.setState({ activeMission: newer });
  refuse(false);
  expect(await accepting).toBe(false);
  // Compares identity, not content: the rollback may clear the store only while it still holds the
  // very mission whose save failed.
  expect(useMissionStore.getState().activeMission).toBe(newer);
});

test('while one mission is being accepted, no other mission can be accepted', async () => {
  const { useMissionStore } = await loadPage(null);
  const { beginMissionAcceptance: begin, finishMissionAcceptance: finish } = useMissionStore.getState();
  // The lock isn't re-entrant. Even the key that holds it can't take it a second time.
  expect([begin('a'), begin('a'), begin('b')]).toEqual([true, false, false]);
  finish('b');
  expect(begin('b')).toBe(false);
  finish('a');
  expect(begin('b')).toBe(true);
  // Giving up a mission must leave the lock alone, since it belongs to an acceptance that is still
  // running under its own key.
  useMissionStore.getState().abandonMission();
  expect(useMissionStore.getState().acceptanceInFlightId).toBe('b');
});

test("the half hour in which hired crews fly on before the player's take-off doesn't start again when the mission is loaded from the save", async () => {
  const { useMissionStore, replaceSave, takeCalls } = await loadPage({});
  // Clears the mission after each try. Otherwise the next call would merely compare tokens with
  // the active mission and never read the stored grace.
  const activate = (mission: ActiveMission) => {
    const accepted = useMissionStore.getState().activatePersistedMission(mission);
    const { activeMission, aiProgressGate } = useMissionStore.getState();
    useMissionStore.setState({ activeMission: null });
    return [accepted, activeMission?.id, aiProgressGate.preflightGraceRemainingSec];
  };
  const leased = {
    ...flight,
    leaseAcceptance: castPartialObject<NonNullable<ActiveMission['leaseAcceptance']>>({ offer_id: 'o' }),
  };
  // A leased mission that isn't in the save can't begin, so the 1800 seconds are those of the
  // untouched store. Without a lease the mission begins, but with no grace left.
  expect(activate(leased)).toEqual([false, undefined, 1800]);
  expect(activate(flight)).toEqual([true, 'm', 0]);
  // The stored progress began 600 seconds ago, so 1800 - 600 = 1200 seconds remain. A fresh start
  // would wrongly give the full 1800 again.
  replaceSave(saved(flight, 'IDLE', { active_mission_progress_json: initialMissionProgressJson(now - 600_000) }));
  expect(activate(leased)).toEqual([true, 'm', 1200]);
  // Activation writes nothing, because the main process has already stored the mission.
  expect(takeCalls()).toEqual([]);
});

test('the second leg of a round trip leads back to the departure airport, and keeps the time of the first take-off', async () => {
  const { useMissionStore, takeCalls } = await loadPage(saved({ ...flight, isRoundTrip: true }, 'AT_DEPARTURE'));
  const read = useMissionStore.getState;
  const entering = castPartialObject<FlightValidation>({ lastNormalPosition: position, lastValidatedAt: now, firstTakeoffAt: 3 });
  // A point from before the take-off. Entering the flight replaces it with the position of the
  // entering validation, so the trail begins at [1, 2].
  read().addFlightTrailPoint([9, 9]);
  read().setPhase('IN_FLIGHT', entering);
  expect(read()).toMatchObject({
    flightTrail: [[1, 2]],
    flightValidation: { checkpointAt: now, restartWindowAnchorAt: now + 5000 },
  });
  const change = { from_phase: 'AT_DEPARTURE', to_phase: 'IN_FLIGHT', source: 'MISSION' };
  // The order counts as well: both records come before the save, and the save already holds the
  // new phase and the first take-off time.
  expect(takeCalls()).toEqual([
    ['recordFlight', { event: 'MISSION_PHASE_CHANGED', context: expect.objectContaining(change) }],
    ['recordFlight', expect.objectContaining({ event: 'DIRECT_FLIGHT_STARTED' })],
    ['saveActiveMission', expect.any(String), 'IN_FLIGHT', expect.stringContaining('"firstTakeoffAt":3')],
  ]);

  read().setPhase('INTER_STOP');
  read().grantPostArrivalGrace(false);
  read().startLeg2('Good');
  // The airports are swapped and the last position is cleared, as it belongs to the finished leg.
  // The trail and the first take-off time go on. The 1200 seconds of grace remain, but the leg
  // starts with the grant not marked as used.
  expect(read()).toMatchObject({
    phase: 'IN_FLIGHT',
    activeMission: { departure: 'RJTT', arrival: 'RKSI', leg: 2, landingGradeLeg1: 'Good' },
    flightValidation: { firstTakeoffAt: 3, lastNormalPosition: null },
    aiProgressGate: { postArrivalGraceGranted: false, postArrivalGraceRemainingSec: 1200 },
    flightTrail: [[1, 2]],
  });
});

test('after an aborted take-off the flight starts over, but its highest G-force and vertical speed stay recorded', async () => {
  const { useMissionStore } = await loadPage(saved(flight, 'AT_DEPARTURE'));
  const read = useMissionStore.getState;
  read().setPhase('IN_FLIGHT');
  read().recordMissionGForceAtElapsed(1.5, 40);
  // Lower than the recorded 1.5, so neither the maximum nor its time of 40 seconds may change.
  read().recordMissionGForceAtElapsed(1.2, 50);
  // Stored as a rounded amount without its sign: -700.4 becomes 700.
  read().recordMissionVerticalSpeed(-700.4, 30);
  // Tells apart what the rollback resets and what it keeps: the departure time goes back to null,
  // the last connection time stays 6.
  read().changeProgress('rewardTiming', { depGreenAt: 5, lastConnAt: 6 });
  read().rollbackDepartureAttempt();
  expect(read()).toMatchObject({
    phase: 'AT_DEPARTURE',
    rewardTiming: { depGreenAt: null, lastConnAt: 6, xpTiming: createMissionXpTiming() },
    missionGForce: { maxObserved: 1.5, maxFpmObserved: 700, elapsedSeconds: 40, maxFpmElapsedSeconds: 30 },
  });
});

test("the price of a flight is stored only if the price belongs to the present mission and the flight hasn't crashed", async () => {
  const { useMissionStore } = await loadPage(saved(flight, 'APPROACHING_ARRIVAL'));
  const read = useMissionStore.getState;
  const isReady = { state: 'READY', settlement, code: null } as const;
  const isBlocked = { state: 'BLOCKED', settlement: null, code: 'CREW_INVALID' } as const;
  expect(read().applySettlementPrepStatus('other', isReady)).toBe(false);
  // The token now matches, so it is the crash alone that makes the store turn the price down.
  read().changeProgress('landingDetection', { crashDetected: true });
  expect(read().applySettlementPrepStatus('t', isReady)).toBe(false);
  read().changeProgress('landingDetection', { crashDetected: false });
  expect(read().applySettlementPrepStatus('t', isBlocked)).toBe(true);
  expect(read()).toMatchObject({ settlementPrep: { blockedCode: 'CREW_INVALID' }, canComplete: false });
  // A block isn't final here: a later price replaces it and clears its code. The reverse doesn't
  // hold, so the blocked status that follows is recognised as this mission's but leaves the price
  // in place.
  expect(read().applySettlementPrepStatus('t', isReady)).toBe(true);
  expect(read().applySettlementPrepStatus('t', isBlocked)).toBe(true);
  expect(read()).toMatchObject({ settlementPrep: { ready: true, settlement, blockedCode: null }, canComplete: true });
});

test("a competitive contract starts only if the server's answer contains the ids of the contract and of the player's claim", async () => {
  const contract = { competitiveContractId: 'c', competitiveClaimRequestId: 'r', competitiveStartedAt: null };
  const { useMissionStore } = await loadPage(saved({ ...flight, isCompetitive: true, ...contract }, 'IDLE'));
  const start = (contract_id: string, claim_request_id: string) => {
    const times = { token: 'new', token_expires_at: 'later', started_at: 'now' };
    const claimed = castPartialObject<CompetitiveClaim['contract']>({ contract_id });
    useMissionStore
      .getState()
      .markCompetitiveStarted(castPartialObject<CompetitiveClaim>({ contract: claimed, claim_request_id, ...times }));
    return useMissionStore.getState().activeMission?.token;
  };
  // One wrong id is enough to leave the old token "t". Only the third call, with both ids right,
  // brings in the new one.
  expect([start('x', 'r'), start('c', 'x'), start('c', 'r')]).toEqual(['t', 't', 'new']);
});

test('a mission ends when the player gives it up, when a check ride is over, or when the save no longer contains the mission', async () => {
  // Loads a page for each case and runs the action before it reads the state and the calls. The
  // save holds the check ride status for both kinds of mission, so an ordinary flight is told
  // apart by the mission itself.
  const endWith = async (mission: ActiveMission, end: (page: Awaited<ReturnType<typeof loadPage>>) => unknown) => {
    const page = await loadPage(saved(mission, 'IN_FLIGHT', { check_ride_status: status('t') }));
    const answer = end(page);
    return [answer, page.useMissionStore.getState().activeMission === null, page.takeCalls()];
  };
  const act = ({ useMissionStore }: Awaited<ReturnType<typeof loadPage>>) => useMissionStore.getState();
  expect(await endWith(flight, (page) => act(page).abandonMission())).toEqual([
    undefined,
    true,
    [['clearActiveMission', flight.id]],
  ]);
  // A check ride is reported as failed by its token, where an ordinary mission is cleared by its
  // id.
  expect(await endWith(checkRide, (page) => act(page).abandonMission())).toEqual([undefined, true, [['failCheckRide', 't']]]);
  // No call goes out, since the main process has already ended the ride. A foreign token, or an
  // ordinary flight with the same token, changes nothing.
  expect(await endWith(checkRide, (page) => act(page).endCheckRide('t'))).toEqual([true, true, []]);
  expect(await endWith(checkRide, (page) => act(page).endCheckRide('x'))).toEqual([false, false, []]);
  expect(await endWith(flight, (page) => act(page).endCheckRide('t'))).toEqual([false, false, []]);
  const reconcile = (save: Parameters<typeof loadPage>[0]) => (page: Awaited<ReturnType<typeof loadPage>>) => {
    page.replaceSave(save);
    act(page).reconcilePersistedMissionPresence();
  };
  // A save that can't be read doesn't prove that the mission is gone, so the mission stays. It is
  // dropped only when a player row is there and its mission column is null.
  expect(await endWith(flight, reconcile(null))).toEqual([undefined, false, []]);
  const noMission = { user: castPartialObject<UserStatusRow>({ active_mission_json: null }) };
  expect(await endWith(flight, reconcile(noMission))).toEqual([undefined, true, []]);
});

// The number is the expected count of attempts: 2 is the failed one and a single retry, 1 means
// that the retry was called off. Clearing an offer that was accepted again would delete the
// mission now in use.
test.each([
  ['is removed from the save as soon as the disk has room again', null, 2],
  ['is removed from the save even if another one is on the page by then', { ...flight, id: 'next' }, 2],
  ["isn't removed any more if the player has accepted the same offer again", flight, 1],
])('a mission that is given up while the disk is full %s', async (_, next, tries) => {
  // Fails once and then succeeds, so a retry after a success would show up as a third call.
  const clearActiveMission = vi.fn().mockRejectedValueOnce(new Error('database or disk is full')).mockResolvedValue(true);
  const { useMissionStore } = await loadPage(saved(flight, 'IN_FLIGHT'), { clearActiveMission });
  useMissionStore.getState().abandonMission();
  useMissionStore.setState({ activeMission: next });
  // The asynchronous form also lets promises settle between timers, which is needed because the
  // failure must be handled before a retry can be due.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(clearActiveMission).toHaveBeenCalledTimes(tries);
});
