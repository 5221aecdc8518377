/** The whole program with its page, over a connection that the tests cut. */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import { startTestSandbox } from '../../gameServer/testSandbox.ts';
import { watchDisk } from '../../main/sync/testDisk.ts';
import { copyMachine } from '../../main/sync/testKill.ts';
import { startTestProgram, type TestProgram } from '../../main/sync/testProgram.ts';
import { flyCheckRide, openPage, rewards, startCompany } from './testLandedCompany.ts';

const sandbox = await startTestSandbox();
const { switches } = sandbox;

/** The company's aircraft is leased until then, and too dear to be kept. */
const lease = (google_sub: string, lease_due_at: string) =>
  sandbox.change(google_sub, ({ game: { aircraft } }) => {
    Object.assign(aircraft[0] ?? {}, { lease: { lease_due_at, weekly_fee: 1e9, renewal_pending: false } });
  });

test('a flight whose pay got no answer is told as if it had come at once, also after a restart', async () => {
  const { game, google_sub, land, restart } = await startCompany(sandbox);
  await land();
  const page = await openPage(game);
  switches.drop({ path: '/v1/missions/complete', google_sub });
  await page.report();
  expect(page.screen()).toMatchObject({ openWish: { kind: 'report' }, notice: { code: 'NETWORK_ERROR' } });
  page.stop();

  const next = await restart();
  // The answer comes before there is a page to hear it.
  await next.v1API.authoritySync();
  await vi.waitFor(async () => expect(await next.v1API.pendingRequests()).toEqual([]));
  const later = await openPage(next);
  await vi.waitFor(() => expect(later.result()).toMatchObject({ settlement: { landing_grade: 'Good' } }));
  expect(await next.flightLogAPI.getLogs()).toHaveLength(1);
  expect(await rewards(next)).toMatchObject([{ description: expect.stringContaining('RKSI→RKSS|') }]);
  expect(later.player().balance).toBeGreaterThan(1_000_000);
  const { saved, onServer } = await next.compare(google_sub);
  expect(saved).toEqual(onServer);
  later.stop();
});

test('a flight that got no answer is told as soon as the server answers anything again', async () => {
  const { game, land } = await startCompany(sandbox);
  await land();
  const page = await openPage(game);
  switches.offline({ on: true });
  await page.report();
  expect(page.screen()).toMatchObject({ openWish: { kind: 'report' } });
  switches.offline({ on: false });
  await game.v1API.ping();
  await vi.waitFor(() => expect(page.result()).toMatchObject({ settlement: { landing_grade: 'Good' } }));
  expect(page.screen()).toMatchObject({ openWish: null, notice: null });
  expect(await rewards(game)).toHaveLength(1);
});

test('the last flight in a leased aircraft is told and logged although the aircraft goes back before its answer is here', async () => {
  const { game, google_sub, land, restart } = await startCompany(sandbox);
  lease(google_sub, '2999-01-01T00:00:00Z');
  await game.v1API.authoritySync();
  await land();
  lease(google_sub, '2000-01-01T00:00:00Z');
  const page = await openPage(game);
  switches.drop({ path: '/v1/missions/complete', google_sub });
  await page.report();
  page.stop();

  const next = await restart();
  const later = await openPage(next);
  expect(later.player().aircraft).toEqual([]);
  await vi.waitFor(() => expect(later.result()).toMatchObject({ settlement: { landing_grade: 'Good' } }));
  expect(await next.flightLogAPI.getLogs()).toHaveLength(1);
  expect(await rewards(next)).toHaveLength(1);
});

test('the last flight in a leased aircraft is written down with its registration, though the aircraft goes back at the landing', async () => {
  const { game, google_sub, land } = await startCompany(sandbox);
  lease(google_sub, '2999-01-01T00:00:00Z');
  await game.v1API.authoritySync();
  await land();
  const page = await openPage(game);
  const registration = page.player().aircraft[0]?.registration;
  lease(google_sub, '2000-01-01T00:00:00Z');
  await page.report();
  expect(page.player().aircraft).toEqual([]);
  expect(await game.flightLogAPI.getLogs()).toMatchObject([{ registration }]);
  expect(await rewards(game)).toMatchObject([{ description: expect.stringContaining(`(${registration})`) }]);
});

test('a flight that has landed while the disk was full is priced by its landing as soon as there is room', async () => {
  const disk = watchDisk();
  const { game, player, flyUntil } = await startCompany(sandbox);
  await flyUntil('APPROACHING_ARRIVAL');
  const flight = player.readFlight();
  const landingDetection = { touchdownValid: true, touchdownFpm: 400 };
  if (flight) await player.save({ ...flight, progress: { ...flight.progress, landingDetection } });
  const page = await openPage(game);
  const failed = vi.spyOn(console, 'error').mockReturnValue();
  disk.setFull(game.machine.folders.userData);
  await page.askForPrice();
  await vi.waitFor(() => expect(failed).toHaveBeenCalledWith('[server call]', expect.anything()));
  disk.setFull(null);
  await vi.waitFor(() => expect(page.mission().settlementPrep).toMatchObject({ settlement: { landing_grade: 'Hard' } }));
});

test('a mission whose pay is refused for good can be given up, and the next one taken', async () => {
  const { game, player, google_sub, land } = await startCompany(sandbox);
  await land();
  const page = await openPage(game);
  switches.refuse({ path: '/v1/missions/complete', google_sub, inner_code: 'NO_SESSION' });
  await page.report();
  expect(page.screen().notice).toMatchObject({ code: 'NO_SESSION' });
  page.stop();
  const later = await openPage(game);
  await later.bringCompanyInLine();
  await later.giveUp();
  expect(later.mission().activeMission).toBeNull();
  await vi.waitFor(() => expect(player.readFlight()).toBeNull());
  expect(await player.accept(await player.signOffer())).toMatchObject({ state: 'ACCEPTED' });
});

test('who is refused the pay of a flight in a leased aircraft, and may not give it up either, can report it again', async () => {
  const { game, google_sub, land } = await startCompany(sandbox);
  lease(google_sub, '2999-01-01T00:00:00Z');
  await game.v1API.authoritySync();
  await land();
  const page = await openPage(game);
  switches.refuse({ path: '/v1/missions/complete', google_sub, inner_code: 'NO_SESSION' });
  await page.report();
  expect(page.mission().settlementPrep).toMatchObject({ ready: false, blockedCode: 'NO_SESSION' });
  await page.giveUp();
  expect(page.screen().notice).toMatchObject({ code: 'OFFER_ALREADY_SETTLED' });
  expect(page.mission()).toMatchObject({ canComplete: true, settlementPrep: { ready: true } });
  await page.report();
  expect(page.result()).toMatchObject({ settlement: { landing_grade: 'Good' } });
});

test('a crash while save and server are out of line ends the mission as soon as they agree again', async () => {
  const { game, google_sub, flyUntil } = await startCompany(sandbox);
  await flyUntil('IN_FLIGHT');
  const page = await openPage(game);
  const { reputation } = page.player();
  switches.offline({ on: true });
  await page.bringCompanyInLine();
  expect(page.phase()).toBe('SYNC_ERROR');
  page.crash();
  await vi.waitFor(() => expect(page.screen()).toMatchObject({ openWish: { kind: 'crash' } }));
  expect(page.failure()).toBeNull();

  switches.offline({ on: false });
  await page.bringCompanyInLine();
  await vi.waitFor(() => expect(page.failure()).toMatchObject({ reputationDelta: -7 }));
  expect(page.mission().activeMission).toBeNull();
  await vi.waitFor(() => expect(page.player().reputation).toBe(reputation - 7));
  const { saved, onServer } = await game.compare(google_sub);
  expect(saved).toEqual(onServer);
});

test('a check ride whose rating comes late is told by dialog, mail and flight log, once', async () => {
  const company = await startCompany(sandbox);
  const { game, google_sub } = company;
  await flyCheckRide(company);

  const page = await openPage(game);
  switches.drop({ path: '/v1/operations/check-ride/grant', google_sub });
  await page.report();
  expect(page.result()).toBeNull();
  await page.bringCompanyInLine();
  await vi.waitFor(() => expect(page.result()).toMatchObject({ acquiredRatingIndex: 1 }));
  expect(page.player()).toMatchObject({ pilotRatingIndex: 1, checkRideStatus: null });
  expect(await game.flightLogAPI.getLogs()).toMatchObject([{ is_check_ride: 1, aircraft_id: 'SP002' }]);
  const mails = (await game.emailsAPI.getAll()).filter(({ body }) => body.includes('Single  →  Multi'));
  expect(mails).toHaveLength(1);
});

test('a leased aircraft whose release got no answer frees the player as soon as the server says so', async () => {
  const { game, player, google_sub } = await startCompany(sandbox);
  const wish = { aircraft_type_id: 'SP001', pickup_icao: 'RKSI', registration: 'HL7777' };
  await createTestPlayer(sandbox, google_sub).call('POST /v1/aircraft/lease', wish);
  await game.v1API.authoritySync();
  const leased = game.gameStateAPI.loadSync()?.aircraft.find(({ lease_due_at }) => lease_due_at)?.id;
  await player.accept(await player.signOffer(leased));
  const page = await openPage(game);
  switches.drop({ path: '/v1/missions/lease-abandon', google_sub });
  await page.giveUp();
  expect(page.screen()).toMatchObject({ openWish: { kind: 'return' }, notice: { code: 'NETWORK_ERROR' } });
  await page.bringCompanyInLine();
  await vi.waitFor(() => expect(page.mission().activeMission).toBeNull());
  expect(page.player().reputation).toBe(player.readUser().reputation);
  const { saved, onServer } = await game.compare(google_sub);
  expect(saved).toEqual(onServer);
});

test('a global contract is claimed, begun and given back although both answers get lost', async () => {
  const { game, google_sub } = await startCompany(sandbox);
  const server = createTestPlayer(sandbox, google_sub);
  const { contracts } = await server.call('GET /v1/competitive-contracts', {});
  const contract = contracts.find(({ status }) => status === 'AVAILABLE');
  if (!contract) throw new Error('NOTHING_OPEN');
  const { contract_id, reference_aircraft_id: aircraft_type_id, dep_icao, arr_icao } = contract;
  sandbox.change(google_sub, ({ game: { aircraft, company } }) => {
    Object.assign(aircraft[0] ?? {}, { aircraft_type_id, location_icao: dep_icao });
    company.current_airport_icao = dep_icao;
  });
  await game.v1API.authoritySync();
  const page = await openPage(game);
  const { followClaimedContract } = await import('../contracts/claimedContract.ts');
  const { claimContract } = await import('../contracts/claimContract.ts');
  onTestFinished(followClaimedContract());
  await vi.waitFor(() => expect(page.mission().acceptanceInFlightId).toBeNull());

  const place = { name: '', lat: 0, lon: 0 };
  switches.drop({ path: `/v1/competitive-contracts/${contract_id}/claim`, google_sub });
  const claiming = claimContract(contract, 1, [
    { icao: dep_icao, ...place },
    { icao: arr_icao, ...place },
  ]);
  expect(await claiming).toEqual({ kind: 'claimed' });
  await vi.waitFor(() => expect(page.mission().activeMission?.competitiveStartedAt).toBeTruthy());

  const { reputation } = page.player();
  switches.drop({ path: `/v1/competitive-contracts/${contract_id}/abandon`, google_sub });
  await page.giveUp();
  expect(page.mission().activeMission).not.toBeNull();
  await page.bringCompanyInLine();
  await vi.waitFor(() => expect(page.mission().activeMission).toBeNull());
  expect(page.player().reputation).toBe(reputation - 1);
  expect(await server.call('GET /v1/competitive-contracts/active-claim', {})).toEqual({ claim: null });
});

test('a flight that is reported while a shutdown settles all others is paid, told and counted once', async () => {
  const { game, player, google_sub, land } = await startCompany(sandbox);
  onTestFinished(() => switches.maintenance({ withdraw: true }));
  await land();
  const page = await openPage(game);
  switches.delay({ path: '/v1/missions/complete', google_sub, ms: 1500 });
  const reporting = page.report();
  await vi.waitFor(() => expect(player.readFlight()?.progress.report).toBeTruthy());
  switches.maintenance({ in_minutes: 4 });
  await game.v1API.ping();
  const shutdown = () => game.appAPI.getMaintenanceState();
  await vi.waitFor(async () => expect(await shutdown()).toMatchObject({ phase: 'settling' }));
  await reporting;
  await vi.waitFor(async () => expect(await shutdown()).toMatchObject({ phase: 'complete', result: { kind: 'none' } }));
  expect(page.result()).toMatchObject({ settlement: { landing_grade: 'Good' } });
  await vi.waitFor(() => expect(player.readFlight()).toBeNull());
  expect(game.gameStateAPI.loadSync()?.aircraft).toMatchObject([{ mission_count: 1 }]);

  switches.maintenance({ withdraw: true });
  await game.v1API.ping();
  expect(await player.accept(await player.signOffer())).toMatchObject({ state: 'ACCEPTED' });
});

test('a check ride that is reported while a shutdown drops all others brings its rating', async () => {
  const company = await startCompany(sandbox);
  const { game, google_sub } = company;
  onTestFinished(() => switches.maintenance({ withdraw: true }));
  await flyCheckRide(company);
  const page = await openPage(game);
  switches.drop({ path: '/v1/operations/check-ride/grant', google_sub });
  await page.report();
  switches.maintenance({ in_minutes: 4 });
  await game.v1API.ping();
  const shutdown = () => game.appAPI.getMaintenanceState();
  await vi.waitFor(async () => expect(await shutdown()).toMatchObject({ phase: 'complete', result: { kind: 'none' } }));
  await vi.waitFor(() => expect(page.result()).toMatchObject({ acquiredRatingIndex: 1 }));
});

/** Dies with the so-many-th message that its page sends from `arm` on. `disk` is what it leaves. */
const createMortal = (game: TestProgram) => {
  const life = { left: Number.POSITIVE_INFINITY, disk: null as ReturnType<typeof copyMachine> | null };
  const mortal =
    (ask: (...args: unknown[]) => unknown) =>
    (...args: unknown[]) => {
      life.left -= 1;
      if (life.left === 0) life.disk = copyMachine(game.machine);
      return life.disk ? new Promise(() => undefined) : ask(...args);
    };
  const apis = Object.entries(game).map(([name, api]) => {
    const members = name.endsWith('API') && Object.entries(api).map(([member, ask]) => [member, mortal(ask)]);
    return [name, members ? Object.fromEntries(members) : api];
  });
  return { life, program: Object.fromEntries(apis) as TestProgram };
};

/** `ROUNDS=30` lets it die at as many moments. */
const moments = Array.from({ length: Number(process.env.ROUNDS ?? 2) }, () => Math.ceil(Math.random() * 25));

test.each(moments)(
  'a program killed %i messages after the report tells the rest after its next start, each thing once',
  async (moment) => {
    const { game, land } = await startCompany(sandbox);
    await land();
    const { life, program } = createMortal(game);
    const page = await openPage(program);
    life.left = moment;
    void page.report();
    await expect.poll(() => life.disk !== null || page.result() instanceof Object).toBe(true);
    page.stop();
    if (!life.disk) return;

    const next = await startTestProgram(sandbox, life.disk, /start the simulator/);
    onTestFinished(next.end);
    const later = await openPage(next);
    const readSave = () => next.gameStateAPI.loadSync();
    // Killed before anybody had noted it, he reports it once more.
    if (later.mission().activeMission && !later.mission().report) await later.report();
    await vi.waitFor(() => expect(readSave()?.user?.active_mission_json).toBeNull());
    expect(readSave()).toMatchObject({
      user: { total_flights: 1, total_landing_count: 1, total_landing_fpm: 150, best_distance_nm: expect.any(Number) },
      aircraft: [{ mission_count: 1 }],
    });
    expect(await next.flightLogAPI.getLogs()).toHaveLength(1);
    expect(await rewards(next)).toMatchObject([{ description: expect.stringContaining('RKSI→RKSS|') }]);
    later.stop();
  },
);
