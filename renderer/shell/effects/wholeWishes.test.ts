/**
 * Wishes of more than one step, over the whole program and the local game server: whatever becomes of the answers, all of it
 * happens, and once.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { newAircraft } from '../../../gameServer/fleet/newAircraft.ts';
import { createTestCompany, employ, seatCaptain } from '../../../gameServer/testCompany.ts';
import { startTestSandbox } from '../../../gameServer/testSandbox.ts';
import { startTestProgram, type TestProgram } from '../../../main/sync/testProgram.ts';

vi.mock('../../sound/soundEffects.ts', () => ({ playSfx: () => ({ pause: () => undefined }) }));
const sandbox = await startTestSandbox();
const { switches } = sandbox;
const world = { ...sandbox, haste: 30 };

const found = async () => {
  const company = await createTestCompany(sandbox, (turn) => {
    const { game, reference } = turn;
    Object.assign(game.economy, { level: 20, reputation: 60, special_currency: 50 });
    turn.book(9_000_000, 'GRANT');
    seatCaptain(turn);
    const type = reference.aircraft.getById('SP002');
    if (!type) throw new Error('NO_TYPE');
    const away = {
      ...newAircraft(type, { at: 'RKPC', registration: 'HL0002', reg_country: 'KR' }),
      hub_visited_ever: 1 as const,
    };
    game.aircraft.push(away);
    const seat = { status: 'ASSIGNED', assigned_aircraft_instance_id: away.instance_id, pilot_slot: 'CAPTAIN' } as const;
    employ(turn, 'PLT002', { ...seat, current_rating: 'Single', location_icao: 'RKPC' });
    employ(turn, 'DSP001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
    employ(turn, 'DSP002');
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
  };
};

const openPage = async (game: TestProgram) => {
  vi.resetModules();
  vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => undefined, removeItem: () => undefined });
  vi.stubGlobal('window', Object.assign(new EventTarget(), game));
  const { usePlayerStore } = await import('../../state/playerStore.ts');
  const { useStaffStore } = await import('../../state/staffStore.ts');
  const { useLateNews } = await import('../../state/lateNews.ts');
  const { hydrateGameProgressStorage } = await import('../../state/gameProgressStorage.ts');
  const { followMainProcess } = await import('./mainProcessNews.ts');
  const { bringCompanyInLine, keepCompanyInLine } = await import('../../company/useCompanyData.ts');
  const { followLateAnswers, takeUpNextSteps } = await import('./lateAnswers.ts');
  const { loadCatalogue } = await import('../../state/referenceData.ts');
  hydrateGameProgressStorage({}, 'epoch');
  await loadCatalogue();
  const ends = [followMainProcess(), keepCompanyInLine(), followLateAnswers()];
  const stop = () => {
    for (const end of ends.splice(0)) end();
  };
  onTestFinished(stop);
  await bringCompanyInLine();
  await takeUpNextSteps();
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
  return { stop, find, aircraftAt, bringCompanyInLine, player: usePlayerStore.getState, news: () => useLateNews.getState().news };
};
type Page = Awaited<ReturnType<typeof openPage>>;

interface Wish {
  /** Whose answers may get lost. */
  readonly paths: readonly string[];
  readonly ask: (page: Page) => Promise<unknown>;
  readonly isDone: (page: Page) => void;
}

const sitDownAt = (icao: string) => async (page: Page) => {
  const { openAssignments, closeAssignments } = await import('../../company/companyDialog.ts');
  const { becomeCaptain } = await import('../../company/assignments/crewMoves.ts');
  openAssignments();
  await becomeCaptain(page.aircraftAt(icao));
  // Twice, as somebody does who looks whether it has worked.
  await closeAssignments();
  openAssignments();
  await closeAssignments();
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
      const { assignToHub } = await import('../../company/assignments/hubStaff.ts');
      await assignToHub(find('DSP002'), 'DISPATCHER', 0);
    },
    isDone: ({ find }) => {
      expect([find('DSP001').assigned_icao, find('DSP002').assigned_icao]).toEqual([null, 'RKSI']);
    },
  },
  'five new people': {
    paths: ['/v1/gacha/roll', '/v1/employees/hire-contract'],
    ask: async () => {
      const { openRecruitment, refreshPendingContracts, useRecruitment, draw } = await import('../../recruitment/recruitment.ts');
      const close = openRecruitment();
      await refreshPendingContracts();
      await vi.waitUntil(() => useRecruitment.getState().pool !== null);
      const drawing = draw(5);
      close();
      await drawing;
    },
    isDone: ({ player }) => {
      expect(player().specialCurrency).toBe(45);
    },
  },
  'a check ride': {
    paths: ['/v1/operations/check-ride/pay'],
    ask: async () => {
      const { applyForCheckRide } = await import('../../checkRide/applyForCheckRide.ts');
      const { RATING_DEFS } = await import('../../../rules/staff/ratingLadder.ts');
      const next = RATING_DEFS.find(({ index }) => index === 1);
      if (next) await applyForCheckRide(next);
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

test.each(cases)('$name happens whole, when $path is answered $fate', async ({ fate, path, wish }) => {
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
    await page.bringCompanyInLine();
  }
  const api = window.v1API;
  await vi.waitFor(async () => expect([...(await api.pendingRequests()), ...(await api.nextSteps())]).toEqual([]));
  await vi.waitFor(() => wish.isDone(page));
  expect((await call('GET /v1/employees/pending-contracts', {})).pending).toEqual([]);
  if (fate !== 'in time') expect(page.news().at(-1)).toContain('\n');
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
  expect(page.player().balance).toBe((await call('GET /v1/state/sync', {})).economy?.balance);
});
