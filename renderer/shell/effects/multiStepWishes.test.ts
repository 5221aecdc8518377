/**
 * Tests wishes of more than one step with the whole program and the local game server: whatever happens to the answers, each step
 * is done, and only once.
 */
import { AsyncLocalStorage } from 'node:async_hooks';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import Sqlite from 'better-sqlite3';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { createAircraft } from '../../../gameServer/fleet/createAircraft.ts';
import { addCaptainToAircraft, createTestCompany, employ } from '../../../gameServer/testCompany.ts';
import { exampleCrewFlight } from '../../../gameServer/testFlightRequests.ts';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { startTestProgram, type TestProgram } from '../../../main/sync/testProgram.ts';
import { stubVisiblePage } from '../../testSimulatedPageVisibility.ts';
import { t } from '../../texts/texts.ts';

vi.mock('../../sound/soundEffects.ts', () => ({ playSfx: () => ({ pause: () => undefined }) }));
const folder = mkdtempSync(path.join(tmpdir(), 'whole-wishes-'));
afterAll(() => rmSync(folder, { recursive: true }));
const gameServer = await startTestGameServer({ folder });
const { switches } = gameServer;
const world = { ...gameServer, haste: 30 };

const plenty = { dup_cards: 1000, enhancement_tier: 0 };

const found = async () => {
  const company = await createTestCompany(gameServer, (turn) => {
    const { game, reference, now } = turn;
    Object.assign(game.economy, { level: 20, reputation: 60, special_currency: 50 });
    turn.book(9_000_000, 'GRANT');
    addCaptainToAircraft(turn);
    const type = reference.aircraft.getById('SP002');
    if (!type) throw new Error('NO_TYPE');
    const addCrewed = (at: string, pilot: string) => {
      const aircraft = createAircraft(type, { at, registration: `HL-${at}`, reg_country: 'KR' });
      aircraft.hub_visited_ever = 1;
      game.aircraft.push(aircraft);
      const seat = { status: 'ASSIGNED', assigned_aircraft_instance_id: aircraft.instance_id, pilot_slot: 'CAPTAIN' } as const;
      employ(turn, pilot, { ...seat, current_rating: 'Single', location_icao: at });
      return aircraft;
    };
    addCrewed('RKPC', 'PLT002');
    const lease_due_at = new Date(now - 3_600_000).toISOString();
    addCrewed('RKPU', 'PLT003').lease = { lease_due_at, weekly_fee: 900, renewal_pending: true };
    employ(turn, 'DSP001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
    employ(turn, 'DSP002');
    employ(turn, 'MEC001', plenty);
    game.company.training_manual = 10_000;
  });
  const game = await startTestProgram(world);
  let last = game;
  onTestFinished(async () => {
    switches.calm({});
    await last.end();
  });
  await game.enter(company.googleSub);
  return {
    ...company,
    game,
    restart: async () => {
      await last.close();
      last = await startTestProgram(world, game.machine);
      return last;
    },
    reload: async () => {
      await last.reloadPage();
      return last;
    },
  };
};

/** Marks the calls from each page, so that a closed page can't reach the program any more. */
const lives = new AsyncLocalStorage<{ isOver: boolean }>();
const mortal = (api: object): object =>
  Object.fromEntries(
    Object.entries(api).map(([name, member]) => {
      const live = (...args: unknown[]) => (lives.getStore()?.isOver ? new Promise(() => undefined) : member(...args));
      return [name, typeof member === 'function' ? live : member];
    }),
  );

const openPage = async (game: TestProgram) => {
  const life = { isOver: false };
  vi.resetModules();
  vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => undefined, removeItem: () => undefined });
  const apis = Object.entries(game).map(([name, api]) => [name, name.endsWith('API') ? mortal(api) : api]);
  stubVisiblePage(Object.fromEntries(apis));
  const { usePlayerStore } = await import('../../state/playerStore.ts');
  const { useStaffStore } = await import('../../state/staffStore.ts');
  const { useWishOutcomes } = await import('../../state/wishOutcomes.ts');
  const { hydrateGameProgressStorage } = await import('../../state/gameProgressStorage.ts');
  const { followMainProcess } = await import('./storeUpdatesFromMainProcess.ts');
  const { updateCompanyFromServer, keepCompanySynced } = await import('../../company/useCompanySync.ts');
  const { followLateAnswers } = await import('./lateAnswers.ts');
  const { loadAircraftCatalogue } = await import('../../state/referenceData.ts');
  hydrateGameProgressStorage({}, 'epoch');
  await loadAircraftCatalogue();
  const ends = [followMainProcess(), keepCompanySynced(), followLateAnswers()];
  const stop = () => {
    life.isOver = true;
    for (const end of ends.splice(0)) end();
  };
  onTestFinished(stop);
  await updateCompanyFromServer();
  const find = (type: string) => {
    const person = useStaffStore.getState().employees.find(({ employee_id }) => employee_id === type);
    if (!person) throw new Error(type);
    return person;
  };
  const aircraftAt = (icao: string) => {
    const aircraft = usePlayerStore.getState().aircraft.find(({ parked_icao }) => parked_icao === icao);
    if (!aircraft) throw new Error(icao);
    return aircraft;
  };
  return {
    life,
    stop,
    find,
    aircraftAt,
    updateCompanyFromServer,
    player: usePlayerStore.getState,
    news: () => useWishOutcomes.getState().news,
    isAnswerMissing: () => useWishOutcomes.getState().isAnswerMissing,
  };
};
type Page = Awaited<ReturnType<typeof openPage>>;

interface Wish {
  /** The calls whose answers get lost in some of the tests. */
  readonly paths: readonly string[];
  readonly ask: (page: Page) => Promise<unknown>;
  readonly isDone: (page: Page) => void;
}

/**
 * Wishes that can be repeated, and cost something each time. `choose` prepares a wish, and returns the function that does the
 * last click.
 */
const purchases: Readonly<Record<string, { readonly path: string; readonly choose: (page: Page) => Promise<() => unknown> }>> = {
  'one new person': { path: '/v1/gacha/roll', choose: () => chooseRecruits(1) },
  'five new people': { path: '/v1/gacha/roll', choose: () => chooseRecruits(5) },
  'a card for manuals': {
    path: '/v1/employees/convert-card',
    choose: async ({ find }) => {
      const { convertCardToManual } = await import('../../staff/serverRequestsAboutStaff.ts');
      return () => convertCardToManual(find('MEC001').hired_id, { all: false });
    },
  },
  'a promotion by manuals': {
    path: '/v1/employees/promote-manual',
    choose: async ({ find }) => {
      const { promoteWithManual } = await import('../../staff/serverRequestsAboutStaff.ts');
      const { readAnswerData } = await import('../../state/serverAnswers.ts');
      const { hired_id, server_instance_id } = find('MEC001');
      const quote = await readAnswerData(window.v1API.employeeEnhancementQuote(server_instance_id ?? ''));
      return () => promoteWithManual(hired_id, quote);
    },
  },
  'a loan': {
    path: '/v1/economy/loan/borrow',
    choose: async () => {
      const { handleLoan } = await import('../../company/loans/loans.ts');
      return () => handleLoan(1000);
    },
  },
};

const chooseRecruits = async (count: 1 | 5): Promise<() => Promise<void>> => {
  const { prepareRecruitmentDialog, refreshPendingContracts, useRecruitment, recruitEmployees } = await import(
    '../../recruitment/recruitmentStore.ts'
  );
  const close = prepareRecruitmentDialog();
  await refreshPendingContracts();
  await vi.waitUntil(() => useRecruitment.getState().pool !== null);
  return () => {
    const drawing = recruitEmployees(count);
    close();
    return drawing;
  };
};

const sitDownAt = (icao: string) => async (page: Page) => {
  const { openAssignmentDialog, closeAssignmentDialog } = await import('../../company/shownCompanyDialog.ts');
  const { seatPlayerAsCaptain } = await import('../../company/assignments/pilotSeatAssignment.ts');
  openAssignmentDialog();
  await seatPlayerAsCaptain(page.aircraftAt(icao));
  // The player opens and closes the dialog again, to see whether the seat has changed.
  await closeAssignmentDialog();
  openAssignmentDialog();
  await closeAssignmentDialog();
};
const sitsAt =
  (icao: string, hired: string) =>
  ({ player, aircraftAt, find }: Page): void => {
    expect(player().assignedAircraftId).toBe(aircraftAt(icao).id);
    expect(player().currentAirportIcao).toBe(icao);
    expect(find(hired).assigned_aircraft_id).toBeNull();
  };

const wishes: Readonly<Record<string, Wish>> = {
  'a captain’s seat that somebody has to leave': {
    paths: ['/v1/employees/assign-batch'],
    ask: sitDownAt('RKSI'),
    isDone: sitsAt('RKSI', 'PLT001'),
  },
  'a captain’s seat at another airport': {
    paths: ['/v1/operations/travel', '/v1/employees/assign-batch'],
    ask: sitDownAt('RKPC'),
    isDone: sitsAt('RKPC', 'PLT002'),
  },
  'another dispatcher': {
    paths: ['/v1/employees/assign'],
    ask: async ({ find }) => {
      const { assignToHub } = await import('../../company/assignments/hubSeatAssignment.ts');
      const [one, other] = [find('DSP001'), find('DSP002')];
      await assignToHub(one.assigned_icao ? other : one, 'DISPATCHER', 0);
    },
    isDone: ({ find }) => {
      expect([find('DSP001').assigned_icao, find('DSP002').assigned_icao]).toEqual([null, 'RKSI']);
    },
  },
  'five new people': {
    paths: ['/v1/gacha/roll', '/v1/employees/hire-contract'],
    ask: async () => (await chooseRecruits(5))(),
    isDone: ({ player }) => {
      expect(player().specialCurrency).toBe(45);
    },
  },
  'the renewal of a lease, after which the crew departs': {
    paths: ['/v1/aircraft/renew-lease'],
    ask: async ({ aircraftAt }) => {
      const { renewLeaseInHangar } = await import('../../hangar/crewFlightsAndLeaseRenewal.ts');
      const { id, lease_due_at } = aircraftAt('RKPU');
      await renewLeaseInHangar(id, lease_due_at ?? '', true);
    },
    isDone: ({ aircraftAt }) => {
      expect(aircraftAt('RKPU')).toMatchObject({ ai_status: 'DISPATCH_COUNTDOWN', lease_renewal_pending: 0 });
    },
  },
  'a check ride': {
    paths: ['/v1/operations/check-ride/pay'],
    ask: async () => {
      const { applyForCheckRide } = await import('../../checkRide/applyForCheckRide.ts');
      const { RATING_DEFS } = await import('../../../rules/staff/playerLicenceRatings.ts');
      const next = RATING_DEFS.find(({ index }) => index === 1);
      // If the connection is lost after the payment, the player is asked to try again, and pays nothing more.
      if (next) await vi.waitUntil(async () => (await applyForCheckRide(next)) !== t('ans_not_now'));
    },
    isDone: ({ player }) => {
      expect(player().checkRideStatus).toMatchObject({ status: 'ACTIVE' });
    },
  },
};

const fates = ['in time', 'late', 'after a restart'] as const;

const cases = Object.entries(wishes).flatMap(([name, wish]) =>
  fates.flatMap((fate) => (fate === 'in time' ? wish.paths.slice(0, 1) : wish.paths).map((path) => ({ name, fate, path, wish }))),
);

test.each(cases)('all steps of a wish are carried out: $name (answer to $path: $fate)', async ({ fate, path, wish }) => {
  const { game, googleSub, restart, call } = await found();
  let page = await openPage(game);
  if (fate !== 'in time') switches.drop({ path, count: 1000 });
  await wish.ask(page);
  if (fate === 'after a restart') {
    page.stop();
    const next = await restart();
    switches.calm({});
    page = await openPage(next);
  } else {
    switches.calm({});
    await page.updateCompanyFromServer();
  }
  const api = window.v1API;
  await vi.waitFor(async () => expect([...(await api.pendingRequests()), ...(await api.nextSteps())]).toEqual([]));
  await vi.waitFor(() => wish.isDone(page));
  expect((await call('GET /v1/employees/pending-contracts', {})).pending).toEqual([]);
  if (fate === 'in time') expect(page.news()).toEqual([]);
  else expect(page.news().at(-1)).toContain('\n');
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
  expect(page.player().balance).toBe((await call('GET /v1/state/sync', {})).economy?.balance);
});

test('a player who asks for a seat in another aircraft keeps the old seat until the server has answered', async () => {
  const { game } = await found();
  const page = await openPage(game);
  const { seatPlayerAsCaptain, assignPilot } = await import('../../company/assignments/pilotSeatAssignment.ts');
  const { useAssignmentDialog } = await import('../../company/assignments/assignments.ts');
  const { useOpenRequests } = await import('../../state/openRequests.ts');
  const own = page.aircraftAt('RKSI');
  await seatPlayerAsCaptain(own);
  switches.delay({ path: '/v1/operations/travel', ms: 1500 });
  const leaving = seatPlayerAsCaptain(page.aircraftAt('RKPC'));
  await vi.waitFor(() => expect(useOpenRequests.getState().requests).toMatchObject([{ next: { kind: 'TAKE_SEAT' } }]));
  await assignPilot(page.find('PLT001'), own, 'CAPTAIN');
  expect(useAssignmentDialog.getState().message).toMatchObject({ ok: false, text: t('ans_missing') });
  await seatPlayerAsCaptain(own);
  await leaving;
  expect(page.player()).toMatchObject({ assignedAircraftId: own.id, currentAirportIcao: 'RKPC' });
});

test("the balance on the screen includes what hired crews have earned, even if the server's answer got lost", async () => {
  const { game, googleSub, call } = await found();
  const page = await openPage(game);
  const { id, ai_status: expectedState } = page.aircraftAt('RKSI');
  game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });
  const started = await game.v1API.aiStart(id, exampleCrewFlight);
  if (!started.ok) throw new Error(started.code);
  const { session_id, total_sec } = started.data.session;
  onTestFinished(() => void switches.clock({ reset: true }));
  switches.clock({ advance_sec: total_sec });
  const before = page.player().balance;
  switches.drop({ path: '/v1/ai-missions/collect' });
  expect(await game.v1API.aiCollect(session_id, total_sec)).toMatchObject({ code: 'NETWORK_ERROR' });
  await vi.waitFor(() => expect(page.player().balance).toBeGreaterThan(before));
  expect(page.player().balance).toBe((await call('GET /v1/state/sync', {})).economy?.balance);
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
});

test('each of five recruits is hired only once, even if the server is slow', async () => {
  const { game, call } = await found();
  const page = await openPage(game);
  const recruitEmployees = await chooseRecruits(5);
  // This delays the request that hires the first recruit, and then the list of employees. Meanwhile the main process reminds the
  // page of the steps that are still open.
  switches.delay({ path: '/v1/employees', ms: 1500, count: 2 });
  await recruitEmployees();
  await vi.waitFor(async () => expect(await game.v1API.nextSteps()).toEqual([]));
  expect((await call('GET /v1/employees/pending-contracts', {})).pending).toEqual([]);
  expect(page.news()).toEqual([]);
});

test('if the page is reloaded during a wish, the player is told afterwards that the wish is done', async () => {
  const { game, reload } = await found();
  const page = await openPage(game);
  const borrow = await purchases['a loan']?.choose(page);
  switches.delay({ path: '/v1/economy/loan/borrow', ms: 500 });
  void lives.run(page.life, () => borrow?.());
  await vi.waitFor(async () => expect(await game.v1API.pendingRequests()).toHaveLength(1));
  page.stop();
  const next = await openPage(await reload());
  await vi.waitFor(() => expect(next.news()).toEqual([expect.stringContaining(t('ans_late_done'))]));
  expect(next.player().loanAmount).toBe(1000);
});

test("if the server's answer with the recruits comes late, and the player can't pay for them, a message says why nobody was hired", async () => {
  const { game, change } = await found();
  const page = await openPage(game);
  change((turn) => void turn.book(50 - turn.game.economy.balance, 'GRANT'));
  switches.drop({ path: '/v1/gacha/roll', count: 1000 });
  await wishes['five new people']?.ask(page);
  switches.calm({});
  await page.updateCompanyFromServer();
  await vi.waitFor(() => expect(page.news()).toEqual([expect.stringContaining(t('gacha_contract_too_dear'))]));
});

/**
 * To play more random rounds, run `ROUNDS=200 npx vitest run --project page renderer/shell/effects/multiStepWishes -t impatient`.
 */
const rounds = Number(process.env.ROUNDS ?? 15);
const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(Math.random() * values.length)] as Value;

/**
 * Cuts the connection for 0.2 to 4 seconds, divided by `haste`, because the program's pauses are shortened by this factor, too.
 */
const breakConnection = async (): Promise<void> => {
  if (oneOf([true, false])) await wait(Math.random() * 10);
  switches.offline({ on: true });
  await wait((200 + Math.random() * 3800) / world.haste);
  switches.offline({ on: false });
};

test('no wish stays half done when an impatient player has a bad connection', async () => {
  const { game, googleSub, restart, reload, call, change } = await found();
  let page = await openPage(game);
  for (let round = 0; round < rounds; round += 1) {
    const [name, wish] = oneOf(Object.entries(wishes));
    const fault = oneOf(['none', 'drop', 'drop', 'delay', 'break'] as const);
    const path = oneOf(wish.paths);
    const end = oneOf(['waits', 'waits', 'reloads', 'restarts'] as const);
    const about = `round ${round}: ${name}, ${fault} ${path}, ${end}`;
    if (fault === 'drop') switches.drop({ path, count: oneOf([1, 2, 5, 1000]) });
    if (fault === 'delay') switches.delay({ path, ms: 100, after_apply: oneOf([true, false]) });
    const isBack = fault === 'break' && breakConnection();
    // This call can fail, because the page might be closed while the wish is still under way.
    const asking = lives.run(page.life, () => wish.ask(page)).catch(() => undefined);
    const isTorn = end !== 'waits' && oneOf([true, false]);
    await (isTorn ? wait(Math.random() * 200) : asking);
    await isBack;
    if (end !== 'waits') {
      page.stop();
      const next = await (end === 'restarts' ? restart() : reload());
      switches.calm({});
      page = await openPage(next);
    }
    switches.calm({});
    await page.updateCompanyFromServer();
    const api = window.v1API;
    await vi.waitFor(async () => expect([...(await api.pendingRequests()), ...(await api.nextSteps())], about).toEqual([]));
    const { pending } = await call('GET /v1/employees/pending-contracts', {});
    expect(pending, about).toEqual([]);
    await vi.waitFor(async () => {
      const { player, find } = page;
      const { assignedAircraftId, currentAirportIcao, aircraft, checkRidePaidRatings, checkRideStatus } = player();
      const dispatchers = ['DSP001', 'DSP002'].filter((type) => find(type).assigned_icao === 'RKSI');
      expect(dispatchers, about).toHaveLength(1);
      const seat = aircraft.find(({ id }) => id === assignedAircraftId);
      // Here, the player travels only to take a seat in an aircraft, and so must be where that aircraft is, or still at RKSI.
      expect(seat?.parked_icao ?? 'RKSI', about).toBe(currentAirportIcao);
      expect(checkRideStatus?.status === 'ACTIVE', about).toBe(checkRidePaidRatings.length > 0);
      expect(player().balance, about).toBe((await call('GET /v1/state/sync', {})).economy?.balance);
    });
    const { saved, onServer } = await game.compare(googleSub);
    expect(saved, about).toEqual(onServer);
    change(({ game: { economy } }) => {
      economy.special_currency = 50;
    });
    await page.updateCompanyFromServer();
  }
});

test('each click that costs something is booked once, however long the connection is gone', async () => {
  const { game, change } = await found();
  const page = await openPage(game);
  const books = new Sqlite(path.join(folder, 'server.db'), { readonly: true });
  onTestFinished(() => void books.close());
  const countBooked = (call: string) => books.prepare('SELECT COUNT(*) FROM answers WHERE path = ?').pluck().get(call) as number;
  for (let round = 0; round < rounds; round += 1) {
    change(({ game: { economy, company, employees } }) => {
      Object.assign(economy, { special_currency: 50, loan_amount: 0 });
      company.training_manual = 10_000;
      for (const one of employees) Object.assign(one, plenty);
    });
    await page.updateCompanyFromServer();
    const [name, { path: call, choose }] = oneOf(Object.entries(purchases));
    const click = await choose(page);
    const before = countBooked(call);
    await Promise.all([click(), breakConnection()]);
    await vi.waitFor(async () =>
      expect([...(await game.v1API.pendingRequests()), ...(await game.v1API.nextSteps())]).toEqual([]),
    );
    expect(countBooked(call) - before, `round ${round}: ${name}`).toBe(1);
    await vi.waitFor(() => expect(page.isAnswerMissing(), `round ${round}: ${name}`).toBe(false));
  }
});
