/** Tests the whole program with its page, while answers from the server get lost or the program is killed. */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import { startTestProgram, type TestProgram } from '../../main/sync/testProgram.ts';
import { copySimulatedComputer } from '../../main/sync/testProgramKill.ts';
import { simulateDiskFailures } from '../../main/sync/testSimulatedDiskFailures.ts';
import { flyCheckRide, openPage, readRewardTransactions, startCompany } from './testLandedFlight.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

/**
 * Makes the company's aircraft a leased one. Its weekly fee is too high to pay, so the aircraft is returned to its owner at
 * `lease_due_at`.
 */
const lease = (google_sub: string, lease_due_at: string) =>
  gameServer.change(google_sub, ({ game: { aircraft } }) => {
    Object.assign(aircraft[0] ?? {}, { lease: { lease_due_at, weekly_fee: 1e9, renewal_pending: false } });
  });

test("the player sees the pay of a flight even if the server's answer was lost and the game was restarted", async () => {
  const { game, google_sub, land, restart } = await startCompany(gameServer);
  await land();
  const page = await openPage(game);
  switches.drop({ path: '/v1/missions/complete', google_sub });
  await page.report();
  expect(page.screen()).toMatchObject({ openWish: { kind: 'report' }, notice: { code: 'NETWORK_ERROR' } });
  page.stop();

  const next = await restart();
  // The server's answer arrives before any page is open to receive it.
  await next.v1API.authoritySync();
  await vi.waitFor(async () => expect(await next.v1API.pendingRequests()).toEqual([]));
  const later = await openPage(next);
  await vi.waitFor(() => expect(later.result()).toMatchObject({ settlement: { landing_grade: 'Good' } }));
  expect(await next.flightLogAPI.getLogs()).toHaveLength(1);
  expect(await readRewardTransactions(next)).toMatchObject([{ description: expect.stringContaining('RKSI→RKSS|') }]);
  expect(later.player().balance).toBeGreaterThan(1_000_000);
  const { saved, onServer } = await next.compare(google_sub);
  expect(saved).toEqual(onServer);
  later.stop();
});

test("if a flight is reported while the server can't be reached, it is paid as soon as the connection is back", async () => {
  const { game, land } = await startCompany(gameServer);
  await land();
  const page = await openPage(game);
  switches.offline({ on: true });
  await page.report();
  expect(page.screen()).toMatchObject({ openWish: { kind: 'report' } });
  switches.offline({ on: false });
  await game.v1API.ping();
  await vi.waitFor(() => expect(page.result()).toMatchObject({ settlement: { landing_grade: 'Good' } }));
  expect(page.screen()).toMatchObject({ openWish: null, notice: null });
  expect(await readRewardTransactions(game)).toHaveLength(1);
});

test('the result of a flight in a leased aircraft is shown even if the aircraft has been returned to its owner in the meantime', async () => {
  const { game, google_sub, land, restart } = await startCompany(gameServer);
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
  expect(await readRewardTransactions(next)).toHaveLength(1);
});

test('the flight log contains the registration of a leased aircraft even if the lease ends with this flight', async () => {
  const { game, google_sub, land } = await startCompany(gameServer);
  lease(google_sub, '2999-01-01T00:00:00Z');
  await game.v1API.authoritySync();
  await land();
  const page = await openPage(game);
  const registration = page.player().aircraft[0]?.registration;
  lease(google_sub, '2000-01-01T00:00:00Z');
  await page.report();
  expect(page.player().aircraft).toEqual([]);
  expect(await game.flightLogAPI.getLogs()).toMatchObject([{ registration }]);
  expect(await readRewardTransactions(game)).toMatchObject([{ description: expect.stringContaining(`(${registration})`) }]);
});

test('if the disk is full at the landing, the flight is priced as soon as the disk has room again', async () => {
  const disk = simulateDiskFailures();
  const { game, player, flyUntil } = await startCompany(gameServer);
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

test('if the server refuses to pay a flight, the player can give up the mission and accept another one', async () => {
  const { game, player, google_sub, land } = await startCompany(gameServer);
  await land();
  const page = await openPage(game);
  switches.refuse({ path: '/v1/missions/complete', google_sub, inner_code: 'NO_SESSION' });
  await page.report();
  expect(page.screen().notice).toMatchObject({ code: 'NO_SESSION' });
  page.stop();
  const later = await openPage(game);
  await later.updateCompanyFromServer();
  await later.giveUp();
  expect(later.mission().activeMission).toBeNull();
  await vi.waitFor(() => expect(player.readFlight()).toBeNull());
  expect(await player.accept(await player.signOffer())).toMatchObject({ state: 'ACCEPTED' });
});

test('if the server first refuses to pay a flight and then refuses to end its mission, the player can report the flight again', async () => {
  const { game, google_sub, land } = await startCompany(gameServer);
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

test("if the aircraft crashes while the server can't be reached, the mission ends as soon as save and server agree again", async () => {
  const { game, google_sub, flyUntil } = await startCompany(gameServer);
  await flyUntil('IN_FLIGHT');
  const page = await openPage(game);
  const { reputation } = page.player();
  switches.offline({ on: true });
  await page.updateCompanyFromServer();
  expect(page.phase()).toBe('SYNC_ERROR');
  page.crash();
  await vi.waitFor(() => expect(page.screen()).toMatchObject({ openWish: { kind: 'crash' } }));
  expect(page.failure()).toBeNull();

  switches.offline({ on: false });
  await page.updateCompanyFromServer();
  await vi.waitFor(() => expect(page.failure()).toMatchObject({ reputationDelta: -7 }));
  expect(page.mission().activeMission).toBeNull();
  await vi.waitFor(() => expect(page.player().reputation).toBe(reputation - 7));
  const { saved, onServer } = await game.compare(google_sub);
  expect(saved).toEqual(onServer);
});

test('a rating that the server grants late is reported only once in the dialog, in the mails and in the flight log', async () => {
  const company = await startCompany(gameServer);
  const { game, google_sub } = company;
  await flyCheckRide(company);

  const page = await openPage(game);
  switches.drop({ path: '/v1/operations/check-ride/grant', google_sub });
  await page.report();
  expect(page.result()).toBeNull();
  await page.updateCompanyFromServer();
  await vi.waitFor(() => expect(page.result()).toMatchObject({ acquiredRatingIndex: 1 }));
  expect(page.player()).toMatchObject({ pilotRatingIndex: 1, checkRideStatus: null });
  expect(await game.flightLogAPI.getLogs()).toMatchObject([{ is_check_ride: 1, aircraft_id: 'SP002' }]);
  const mails = (await game.emailsAPI.getAll()).filter(({ body }) => body.includes('Single  →  Multi'));
  expect(mails).toHaveLength(1);
});

test("a mission in a leased aircraft can be given up even if the server's first answer is lost", async () => {
  const { game, player, google_sub } = await startCompany(gameServer);
  const wish = { aircraft_type_id: 'SP001', pickup_icao: 'RKSI', registration: 'HL7777' };
  await createTestPlayer(gameServer, google_sub).call('POST /v1/aircraft/lease', wish);
  await game.v1API.authoritySync();
  const leased = game.gameStateAPI.loadSync()?.aircraft.find(({ lease_due_at }) => lease_due_at)?.id;
  await player.accept(await player.signOffer(leased));
  const page = await openPage(game);
  switches.drop({ path: '/v1/missions/lease-abandon', google_sub });
  await page.giveUp();
  expect(page.screen()).toMatchObject({ openWish: { kind: 'return' }, notice: { code: 'NETWORK_ERROR' } });
  await page.updateCompanyFromServer();
  await vi.waitFor(() => expect(page.mission().activeMission).toBeNull());
  expect(page.player().reputation).toBe(player.readUser().reputation);
  const { saved, onServer } = await game.compare(google_sub);
  expect(saved).toEqual(onServer);
});

test("a competitive contract can be claimed, begun and given back although the server's answers are lost", async () => {
  const { game, google_sub } = await startCompany(gameServer);
  const server = createTestPlayer(gameServer, google_sub);
  const { contracts } = await server.call('GET /v1/competitive-contracts', {});
  const contract = contracts.find(({ status }) => status === 'AVAILABLE');
  if (!contract) throw new Error('NOTHING_OPEN');
  const { contract_id, reference_aircraft_id: aircraft_type_id, dep_icao, arr_icao } = contract;
  gameServer.change(google_sub, ({ game: { aircraft, company } }) => {
    Object.assign(aircraft[0] ?? {}, { aircraft_type_id, location_icao: dep_icao });
    company.current_airport_icao = dep_icao;
  });
  await game.v1API.authoritySync();
  const page = await openPage(game);
  const { watchClaimedContract } = await import('../contracts/claimedContract.ts');
  const { claimContractForCompany } = await import('../contracts/claimContractForCompany.ts');
  onTestFinished(watchClaimedContract());
  await vi.waitFor(() => expect(page.mission().acceptanceInFlightId).toBeNull());

  const place = { name: '', lat: 0, lon: 0 };
  switches.drop({ path: `/v1/competitive-contracts/${contract_id}/claim`, google_sub });
  const claiming = claimContractForCompany(contract, 1, [
    { icao: dep_icao, ...place },
    { icao: arr_icao, ...place },
  ]);
  expect(await claiming).toEqual({ kind: 'claimed' });
  await vi.waitFor(() => expect(page.mission().activeMission?.competitiveStartedAt).toBeTruthy());

  const { reputation } = page.player();
  switches.drop({ path: `/v1/competitive-contracts/${contract_id}/abandon`, google_sub });
  await page.giveUp();
  expect(page.mission().activeMission).not.toBeNull();
  await page.updateCompanyFromServer();
  await vi.waitFor(() => expect(page.mission().activeMission).toBeNull());
  expect(page.player().reputation).toBe(reputation - 1);
  expect(await server.call('GET /v1/competitive-contracts/active-claim', {})).toEqual({ claim: null });
});

test('a flight that is reported just before the server shuts down is still paid, and only once', async () => {
  const { game, player, google_sub, land } = await startCompany(gameServer);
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

test('the player still gets the rating for a check ride that is reported just before the server shuts down', async () => {
  const company = await startCompany(gameServer);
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

/** Returns the program with `onMessage` between it and its page. `onMessage` decides whether the program gets the message. */
const interceptMessages = (game: TestProgram, onMessage: (ask: () => unknown, member: string) => unknown): TestProgram => {
  const intercept =
    (ask: (...args: unknown[]) => unknown, member: string) =>
    (...args: unknown[]) =>
      onMessage(() => ask(...args), member);
  const apis = Object.entries(game).map(([name, api]) => {
    const members = name.endsWith('API') && Object.entries(api).map(([member, ask]) => [member, intercept(ask, member)]);
    return [name, members ? Object.fromEntries(members) : api];
  });
  return Object.fromEntries(apis) as TestProgram;
};

/**
 * Returns a program that stops answering its page after `life.left` messages, as if it were killed. From then on, `life.disk`
 * holds a copy of the program's files.
 */
const createMortal = (game: TestProgram) => {
  const life = { left: Number.POSITIVE_INFINITY, disk: null as ReturnType<typeof copySimulatedComputer> | null };
  const program = interceptMessages(game, (ask) => {
    life.left -= 1;
    if (life.left === 0) life.disk = copySimulatedComputer(game.machine);
    return life.disk ? new Promise(() => undefined) : ask();
  });
  return { life, program };
};

/** After how many messages the program is killed. `ROUNDS=30` tests 30 random moments. */
const moments = Array.from({ length: Number(process.env.ROUNDS ?? 2) }, () => Math.ceil(Math.random() * 25));

test.each(moments)(
  'if the program is killed %i messages after the report of a flight, the flight is still paid and logged once',
  async (moment) => {
    const { game, land } = await startCompany(gameServer);
    await land();
    const { life, program } = createMortal(game);
    const page = await openPage(program);
    life.left = moment;
    void page.report();
    await expect.poll(() => life.disk !== null || page.result() instanceof Object).toBe(true);
    page.stop();
    if (!life.disk) return;

    const next = await startTestProgram(gameServer, life.disk, /start the simulator/);
    onTestFinished(next.end);
    const later = await openPage(next);
    const readSave = () => next.gameStateAPI.loadSync();
    // If the program was killed before the report was stored, the player reports the flight again.
    if (later.mission().activeMission && !later.mission().report) await later.report();
    await vi.waitFor(() => expect(readSave()?.user?.active_mission_json).toBeNull());
    expect(readSave()).toMatchObject({
      user: { total_flights: 1, total_landing_count: 1, total_landing_fpm: 150, best_distance_nm: expect.any(Number) },
      aircraft: [{ mission_count: 1 }],
    });
    expect(await next.flightLogAPI.getLogs()).toHaveLength(1);
    expect(await readRewardTransactions(next)).toMatchObject([{ description: expect.stringContaining('RKSI→RKSS|') }]);
    later.stop();
  },
);

test.each(moments.map((moment) => Math.ceil(moment / 2)))(
  'if the disk gets full %i messages after the report of a flight, the flight is still logged, and another mission can follow',
  async (moment) => {
    const disk = simulateDiskFailures();
    const { game, player, land } = await startCompany(gameServer);
    await land();
    let left = Number.POSITIVE_INFINITY;
    const program = interceptMessages(game, (ask, member) => {
      if (member === 'missionComplete') left = moment;
      else left -= 1;
      if (left === 0) disk.setFull(game.machine.folders.userData);
      return ask();
    });
    const page = await openPage(program);
    vi.spyOn(console, 'error').mockReturnValue();
    await page.report();
    left = Number.POSITIVE_INFINITY;
    disk.setFull(null);
    await vi.waitFor(() => expect(player.readFlight()).toBeNull());
    expect(await player.accept(await player.signOffer())).toMatchObject({ state: 'ACCEPTED' });
    expect(await game.flightLogAPI.getLogs()).toHaveLength(1);
    expect(game.gameStateAPI.loadSync()).toMatchObject({ user: { total_flights: 1 }, aircraft: [{ mission_count: 1 }] });
    await vi.waitFor(async () =>
      expect(await readRewardTransactions(game)).toMatchObject([{ description: expect.stringContaining('→') }]),
    );
  },
);
