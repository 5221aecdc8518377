/** Tests the whole program with a landed flight, to which random mishaps happen before the player sees its result. */
import { expect, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import type { TestProgram } from '../../main/sync/testProgram.ts';
import { flyCheckRide, openPage, readRewardTransactions, startCompany } from './testLandedFlight.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

type Page = Awaited<ReturnType<typeof openPage>>;
type Company = Awaited<ReturnType<typeof startCompany>>;
interface Play extends Company {
  /** The program that is running now. A restart replaces it. `page` is the page of this program. */
  running: TestProgram;
  page: Page;
}

const events: Readonly<Record<string, (play: Play) => unknown>> = {
  'the simulator reports a crash': ({ backend }) =>
    backend.say(
      { type: 'simSessionStarted', data: { sessionId: 's' } },
      { type: 'simCrash', data: { id: 'c', source: 'CRASHED', sessionId: 's', occurredAt: gameServer.now() } },
    ),
  'the game is restarted': async (play) => {
    play.page.stop();
    play.running = await play.restart();
    play.page = await openPage(play.running);
  },
  'the server is away': () => switches.offline({ on: true }),
  'an answer is lost': ({ google_sub }) => {
    switches.drop({ path: '/v1/missions/complete', google_sub });
    switches.drop({ path: '/v1/operations/check-ride/grant', google_sub });
  },
  'the player reports it': ({ page }) => (page.mission().settlementPrep.ready ? page.report() : undefined),
  'the player gives it up': ({ page }) => (page.mission().settlementPrep.ready ? page.giveUp() : undefined),
};

const names = Object.keys(events);
const drawEvent = () => names[Math.floor(Math.random() * names.length)] ?? '';
const rounds = Array.from({ length: Number(process.env.ROUNDS ?? 2) }, () => {
  const price = Math.random() < 0.5 ? 'priced at once' : 'priced late';
  return [price, drawEvent(), drawEvent(), drawEvent()] as const;
});

test.each(rounds)(
  'a landed flight (%s) is paid only once, although three random events follow: %s, %s and %s',
  async (price, ...happened) => {
    const company = await startCompany(gameServer);
    const { game, google_sub, land } = company;
    await land(price === 'priced late');
    const play: Play = { ...company, running: game, page: await openPage(game) };
    for (const name of happened) await events[name]?.(play);

    switches.offline({ on: false });
    await play.page.updateCompanyFromServer();
    const { mission, result, screen, report } = play.page;
    await vi.waitFor(async () => {
      const { activeMission, settlementPrep } = mission();
      if (activeMission && settlementPrep.ready && !result() && !screen().isCompleting) await report();
      expect(result() instanceof Object || mission().activeMission === null).toBe(true);
    });
    await vi.waitFor(() => expect(play.running.gameStateAPI.loadSync()?.user?.active_mission_json).toBeNull());
    expect(play.page.failure()).toBeNull();
    expect(await readRewardTransactions(play.running)).toHaveLength(1);
    expect(await play.running.flightLogAPI.getLogs()).toHaveLength(1);
    const { saved, onServer } = await play.running.compare(google_sub);
    expect(saved).toEqual(onServer);
  },
);

test('the player gets the rating for a reported check ride even if the simulator crashes and the game is restarted', async () => {
  const company = await startCompany(gameServer);
  await flyCheckRide(company);
  const play: Play = { ...company, running: company.game, page: await openPage(company.game) };
  await events['an answer is lost']?.(play);
  await play.page.report();
  switches.offline({ on: true });
  await events['the simulator reports a crash']?.(play);
  await events['the game is restarted']?.(play);
  switches.offline({ on: false });
  await play.page.updateCompanyFromServer();
  await vi.waitFor(() => expect(play.page.result()).toMatchObject({ acquiredRatingIndex: 1 }));
  expect(play.page.failure()).toBeNull();
});
