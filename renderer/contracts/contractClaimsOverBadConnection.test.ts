/** Claims contracts over a bad connection: in the end the page must know whether the company has the contract. */
import { setTimeout as wait } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import { openPage, startCompany } from '../settlement/testLandedFlight.ts';
import { stubVisiblePage } from '../testSimulatedPageVisibility.ts';

/** For a long run: `ROUNDS=200 SEED=3 npx vitest run renderer/contracts/contractClaimsOverBadConnection --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 0);

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(Math.random() * values.length)] as Value;

/** Shortens the ten seconds after which the page asks the server again, since the test can't wait so long. */
const hurryPage = (): void => {
  const later = globalThis.setTimeout;
  const hurried = (call: () => void, ms?: number, ...args: []) => later(call, ms === 10_000 ? 50 : ms, ...args);
  vi.stubGlobal('setTimeout', Object.assign(hurried, later));
  onTestFinished(() => void vi.unstubAllGlobals());
};

const misfortunes: Readonly<Record<string, (path: string) => unknown>> = {
  none: () => undefined,
  'some answers are lost': (path) => switches.drop({ path, count: oneOf([1, 2, 5]) }),
  'all answers are lost': (path) => switches.drop({ path, count: 1000 }),
  'the server is busy': (path) => switches.refuse({ path, status: 503, code: 'BUSY', retryable: true }),
  'the connection is gone': async () => {
    await wait(Math.random() * 20);
    switches.offline({ on: true });
    await wait(Math.random() * 400);
    switches.offline({ on: false });
  },
  'it is carried out after the connection has gone': async (path) => {
    switches.delay({ path, ms: oneOf([50, 300, 600]) });
    await wait(Math.random() * 60);
    switches.offline({ on: true });
    await wait(oneOf([20, 400]));
    switches.offline({ on: false });
  },
  'the page is loaded again': () => undefined,
};

test('a contract that is claimed over a bad connection is booked at most once, and the player learns the outcome', async () => {
  const hasty = { ...gameServer, haste: 30 };
  const { game, google_sub } = await startCompany(hasty);
  hurryPage();
  stubVisiblePage();
  const server = createTestPlayer(gameServer, google_sub);
  const { contracts } = await server.call('GET /v1/competitive-contracts', {});
  const contract = contracts.find(({ status, dep_icao }) => status === 'AVAILABLE' && dep_icao !== 'RKSI');
  if (!contract) throw new Error('NOTHING_OPEN');
  const { contract_id, reference_aircraft_id: aircraft_type_id, dep_icao, arr_icao } = contract;
  gameServer.change(google_sub, ({ game: { aircraft } }) => void Object.assign(aircraft[0] ?? {}, { aircraft_type_id }));
  await game.v1API.authoritySync();
  const place = { name: '', lat: 0, lon: 0 };
  const path = `/v1/competitive-contracts/${contract_id}/claim`;
  const readClaim = async () => (await server.call('GET /v1/competitive-contracts/active-claim', {})).claim;
  const open = async () => {
    const page = await openPage(game);
    const { watchClaimedContract } = await import('./claimedContract.ts');
    const { claimContractForCompany } = await import('./claimContractForCompany.ts');
    const { useUnansweredContractClaim } = await import('../state/unansweredContractClaim.ts');
    const stop = watchClaimedContract();
    onTestFinished(stop);
    const close = () => {
      stop();
      page.stop();
    };
    const claim = () =>
      claimContractForCompany(contract, 1, [
        { icao: dep_icao, ...place },
        { icao: arr_icao, ...place },
      ]);
    /** True once the page has an active mission, or knows for certain that the company has claimed no contract. */
    const isKnown = (): boolean => {
      const { acceptanceInFlightId, activeMission } = page.mission();
      return acceptanceInFlightId === null && (activeMission !== null || useUnansweredContractClaim.getState().state === 'none');
    };
    return { ...page, close, claim, isKnown };
  };
  let page = await open();

  const all = Object.entries(misfortunes);
  // The first rounds try each misfortune once. Further rounds choose one at random.
  for (let round = 0; round < Math.max(rounds, all.length); round += 1) {
    const [misfortune, befall] = all[round] ?? oneOf(all);
    const about = `${round}: ${misfortune}`;
    await vi.waitFor(() => expect(page.isKnown(), about).toBe(true));
    const startedAt = gameServer.now();
    const sent = () => {
      const own = switches.log().filter((one) => one.path === path && one.google_sub === google_sub);
      return own.filter(({ time }) => Date.parse(time) >= startedAt).map(({ request_id }) => request_id);
    };
    const isOver = befall(path);
    const claiming = page.claim();
    if (misfortune.startsWith('the page')) {
      switches.drop({ path, count: oneOf([1, 2, 5]) });
      // Waits until the server has received the claim. In this test, the code of a closed page goes on running, and would send
      // the claim later.
      await vi.waitFor(() => expect(sent(), about).not.toEqual([]));
      await wait(Math.random() * 60);
      page.close();
      await game.reloadPage();
      page = await open();
    }
    const outcome = misfortune.startsWith('the page') ? { kind: 'nobody hears it' } : await claiming;
    await isOver;
    switches.calm({});
    // Waits until a delayed claim has reached the server.
    await wait(misfortune.startsWith('it is') ? 700 : 0);
    await vi.waitFor(() => expect(page.isKnown(), about).toBe(true));
    const held = await readClaim();
    expect(page.mission().activeMission?.competitiveClaimRequestId ?? null, about).toBe(held?.claim_request_id ?? null);
    if (/^none|^some/.test(misfortune)) expect(outcome, about).toEqual({ kind: 'claimed' });
    if (outcome.kind === 'claimed' || outcome.kind === 'refused') {
      expect(outcome.kind === 'claimed', about).toBe(held !== null);
    }
    expect(new Set(sent()).size, about).toBeLessThanOrEqual(1);

    // If the server hasn't booked the claim, the player can claim the contract again.
    if (!held) expect(await page.claim(), about).toEqual({ kind: 'claimed' });
    await page.giveUp();
    await vi.waitFor(() => expect(page.mission().activeMission, about).toBeNull());
  }
});
