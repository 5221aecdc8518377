/** Simulates a player who does things in a random order. Afterwards the player must still be able to fly and be paid. */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createRandomNumberGenerator } from '../gameServer/clockAndRandomNumbers.ts';
import type { EndpointContext } from '../gameServer/endpointDefinition.ts';
import { createAircraft } from '../gameServer/fleet/createAircraft.ts';
import { startTestGameServer } from '../gameServer/testGameServer.ts';
import { findBackendAddress, startFlight } from '../simulatedFlight/startFlight.ts';
import { type ActionResult, createPlayerActions, readDollars } from './playerActions.ts';
import { startGameAndFoundCompany } from './startGameAndFoundCompany.ts';

/** For a long run: `ROUNDS=50 SEED=3 npm test -- e2e/wrongOrder --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 1);
const { next } = createRandomNumberGenerator(Number(process.env.SEED));
const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(next() * values.length)] as Value;
const shuffle = <Value>(values: readonly Value[]): Value[] => {
  const ranked = values.map((value) => ({ value, rank: next() }));
  return ranked.sort((a, b) => a.rank - b.rank).map(({ value }) => value);
};

const gameServer = await startTestGameServer({ autoSignIn: true });
const { switches } = gameServer;

test('if the player acts in a random order, each action succeeds or is refused with a reason, and flights can still be paid afterwards', async () => {
  const { page, reload, home, leave } = await startGameAndFoundCompany(gameServer, 'Larkspur');
  onTestFinished(leave);
  const actions = createPlayerActions(page);
  // Maintenance can end at any moment, and the notice of its end would block the next click. So this closes the notice.
  const finished = page.locator('.maintenance-notice');
  await page.addLocatorHandler(finished, () => finished.last().locator('.primary').click(), { noWaitAfter: true });
  const googleSub = switches.log().findLast(({ google_sub }) => google_sub !== null)?.google_sub ?? '';
  const inGame = <Answer>(work: (context: EndpointContext) => Answer): Answer => gameServer.change(googleSub, work);
  const readBalance = () => inGame(({ game }) => game.economy.balance);
  const readFleet = () =>
    inGame(({ game }) =>
      game.aircraft.map(({ registration, location_icao, aircraft_type_id }) => ({
        registration: registration ?? '',
        at: location_icao ?? '',
        type: aircraft_type_id,
      })),
    );
  const readSaved = () => page.evaluate(() => window.gameStateAPI.loadSync()?.user);

  /** What the player has done and read so far. The test prints this when it fails. */
  const story: string[] = [];
  const note = (line: string) => void story.push(line);
  const tell = () => `\n${story.join('\n')}\n`;
  const act = async (name: string, work: () => Promise<ActionResult>): Promise<ActionResult> => {
    const before = readBalance();
    const result = await work().catch((cause) => {
      throw new Error(`${name} after ${tell()}`, { cause });
    });
    note(`${name}: ${result.refusal?.replaceAll('\n', ' ') ?? `done for $${result.price}`}`);
    expect(result.refusal, tell()).not.toBe('');
    expect(before - readBalance(), tell()).toBe(result.price);
    return result;
  };

  const begin = async (): Promise<void> => {
    switches.grant({ economy: { balance: oneOf([3_000_000, 60]) } });
    inGame(({ game }) => {
      for (const aircraft of game.aircraft) aircraft.hobbs_hours += 5;
    });
    await vi.waitFor(async () =>
      expect(await page.evaluate(() => window.v1API.authoritySync())).toMatchObject({ phase: 'READY' }),
    );
    await reload();
    story.length = 0;
    note(`begins with $${readBalance()}, ${readFleet().map(({ registration, at }) => `${registration} at ${at}`)}`);
  };

  /**
   * How many weeks ago the next weekly settlement was due. The number changes with each round, because the game shows each week's
   * settlement only once.
   */
  let weeksDue = rounds;
  const settle = async (): Promise<ActionResult> => {
    const due = new Date(gameServer.now() - weeksDue * 7 * 86_400_000);
    weeksDue -= 1;
    switches.grant({ economy: { next_settlement_at: due.toISOString() } });
    await reload();
    const receipt = page.locator('.settlement-receipt');
    const price = readDollars(await receipt.locator('.total').innerText());
    await receipt.getByRole('button').click();
    return { refusal: null, price };
  };
  const randomActions: Readonly<Record<string, () => Promise<ActionResult>>> = {
    travel: () => {
      const here = inGame(({ game }) => game.company.current_airport_icao);
      const places = ['RKPU', 'RKPK', 'RKPS', ...readFleet().map(({ at }) => at)].filter((icao) => icao !== here);
      return actions.travel(oneOf(places), next() < 0.5);
    },
    accept: actions.accept,
    claim: actions.claim,
    seat: () => actions.sitDown(oneOf(readFleet()).registration),
    maintenance: () => actions.maintain(oneOf(readFleet()).registration),
    hub: actions.moveHub,
    settlement: settle,
  };

  /** Does what a message from the game asks for, such as travelling to the aircraft. */
  const follow = async (words: string): Promise<void> => {
    const { active_mission_json: mission, assigned_aircraft_id: seat } = (await readSaved()) ?? {};
    const { departure = '', selectedAircraftId = seat } = JSON.parse(mission || '{}');
    const fleet = readFleet();
    const own = fleet[(selectedAircraftId ?? 1) - 1] ?? fleet[0];
    if (!own) throw new Error('NO_AIRCRAFT');
    const fetch = () => act(`back to ${own.at}`, () => actions.travel(own.at, false));
    if (/No aircraft assigned/.test(words)) await act('seat', () => actions.sitDown(own.registration));
    else if (/Category mismatch/.test(words)) {
      const other = fleet.find((one) => one !== own) ?? own;
      await act('the other seat', () => actions.sitDown(other.registration));
    } else if (/maintenance/.test(words)) await actions.cancelMaintenance(own.registration);
    else if (/parked at/.test(words)) await fetch();
    else if (/must be there by|Bring it to/.test(words)) {
      await fetch();
      const { refusal } = await act(`on to ${departure}`, () => actions.travel(departure, true));
      if (refusal) await actions.abandon();
    } else throw new Error(`Nobody knows what to do: ${words}${tell()}`);
  };

  /**
   * Flies the route. Returns null when the player could submit the completion report, and otherwise the last warning that the
   * game showed in the air.
   */
  const fly = async (way: { from: string; to: string; aircraft: string }): Promise<string | null> => {
    const { report } = await vi.waitFor(() => startFlight({ ...way, simRate: 500, parkedSec: 6 }, findBackendAddress(home)));
    const completion = page.getByRole('button', { name: 'Submit Completion Report' });
    const alert = page.locator('.flight-header').getByRole('alert');
    let read = '';
    for (let { flight } = await report(); flight?.phase !== 'arrived'; { flight } = await report()) {
      const [words = ''] = await alert.allInnerTexts();
      if (!flight?.onGround && words) read = words;
    }
    // The button appears only after the server has computed the pay.
    await completion.waitFor({ timeout: 20_000 }).catch(() => undefined);
    if (!(await completion.isVisible())) return read;
    await completion.click();
    return null;
  };

  /** Accepts and flies missions until one is paid. Before each flight, does whatever the game asks for. */
  const earn = async (): Promise<void> => {
    for (let left = 10; left > 0; left -= 1) {
      const { refusal } = await act('accept', actions.accept);
      const header = page.locator('.flight-header').filter({ visible: true });
      if (refusal && !(await header.isVisible())) {
        await follow(refusal);
        continue;
      }
      const mission = JSON.parse((await readSaved())?.active_mission_json ?? '{}');
      const { departure: from, arrival: to, selectedAircraftId } = mission;
      const aircraft = readFleet()[selectedAircraftId - 1]?.type ?? '';
      // Only messages about the contract need an action. Messages about the simulator disappear when the flight starts.
      const [words = ''] = await header.getByRole('alert').allInnerTexts();
      if (/^The contract/.test(words)) {
        note(words);
        await follow(words);
        continue;
      }
      const before = readBalance();
      const reason = await fly({ from, to, aircraft });
      if (reason !== null) {
        note(`flown for nothing: ${reason}`);
        expect(reason, tell()).not.toBe('');
        continue;
      }
      await page.getByRole('heading', { name: 'Contract Complete!' }).waitFor();
      note(`flown ${from} → ${to} for $${readBalance() - before}`);
      expect(readBalance(), tell()).toBeGreaterThan(before);
      return;
    }
    throw new Error(`Never flies again:${tell()}`);
  };

  switches.grant({ pilot_rating_index: 3 });
  inGame(({ game, reference }) => {
    const type = reference.aircraft.getById('MP004');
    if (type) game.aircraft.push(createAircraft(type, { at: 'RKPU', registration: 'HL4040' }));
  });
  for (let round = 0; round < rounds; round += 1) {
    await begin();
    for (const name of shuffle(Object.keys(randomActions))) await act(name, randomActions[name] as () => Promise<ActionResult>);
    await earn();
    await actions.goHome();
    expect((await readSaved())?.balance, tell()).toBe(readBalance());
  }
});
