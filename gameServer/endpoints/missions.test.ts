import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { describe, expect, test } from 'vitest';
import { landingGrades } from '../../rules/records/mission.ts';
import { findAircraft } from '../fleet/fleet.ts';
import { startGameServer } from '../startGameServer.ts';
import { addCaptainToAircraft, createTestCompany, employ } from '../testCompany.ts';
import { acceptOffer, incheonToGimpoProposal, landFlight } from '../testFlightRequests.ts';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer } from '../testPlayer.ts';
import { previewMaintenanceStatus } from '../testPreviews.ts';

const gameServer = await startTestGameServer();

const pickRandom = <Value>(values: readonly Value[]): Value => values[Math.floor(Math.random() * values.length)] as Value;

/** Creates a company with a landed flight that isn't paid yet. */
const flyHome = async () => {
  const player = createTestPlayer(gameServer, randomUUID());
  const { aircraft_instance_id } = await player.foundCompany();
  const token = await acceptOffer(player, aircraft_instance_id);
  const { settlement } = await landFlight(player, token, aircraft_instance_id);
  return { player, token, aircraft: aircraft_instance_id, settlement };
};

test('a flight pays the sum that was fixed at the landing, and leaves player and aircraft at the destination airport', async () => {
  const { player, token, settlement } = await flyHome();
  const paid = await player.call('POST /v1/missions/complete', { offer_token: token, elapsed_sec: 3700 });

  expect(settlement.net_earned).toBe(settlement.reward_after_premium - settlement.fuel_cost);
  expect(paid.settlement).toMatchObject({ net_earned: settlement.net_earned, flight_time_sec: 3700, credited_sec: 3700 });
  expect(paid.economy).toMatchObject({ balance: 100_000 + settlement.net_earned, special_currency: 11, flight_seconds_acc: 100 });
  expect(paid.career).toMatchObject({ total_flights: 1, total_flight_sec: 3700 });
  expect(paid.visited_airports).toEqual(['RKSI', 'RKSS']);

  const { company, aircraft } = await player.call('GET /v1/state/sync', {});
  expect(company?.current_airport_icao).toBe('RKSS');
  expect(aircraft[0]).toMatchObject({ location_icao: 'RKSS', hobbs_hours: expect.closeTo(0.55, 1) });
});

test('all employees gain experience from a flight, and pilots get the rating that belongs to their level', async () => {
  const inPost = { status: 'ASSIGNED', assigned_icao: 'RKSI' } as const;
  const company = await createTestCompany(gameServer, (context) => {
    context.game.economy.level = 12;
    context.game.employees = [];
    for (const typeId of ['DSP001', 'MEC001', 'HRM001']) employ(context, typeId, inPost);
    // This pilot comes from an earlier version of the game, in which the rating didn't rise with the level.
    employ(context, 'PLT001', { current_level: 11 });
  });
  const copilot = company.change((context) =>
    addCaptainToAircraft(context, { pilot_slot: 'COPILOT', current_level: 9, current_xp: 600 }),
  );
  const { employees } = await company.call('GET /v1/state/sync', {});
  expect(employees.map(({ current_rating }) => current_rating).slice(3)).toEqual(['Jet', 'Multi']);

  const token = await acceptOffer(company, company.aircraft);
  const { settlement } = await landFlight(company, token, company.aircraft, { copilot_instance_id: copilot.instance_id });
  const { crew_growth } = await company.call('POST /v1/missions/complete', { offer_token: token });
  const share = Math.max(1, Math.round(settlement.xp_base / 10));
  expect(crew_growth.map(({ current_xp }) => current_xp)).toEqual([
    share + 7,
    share + 8,
    share + 5,
    share,
    600 + Math.round(settlement.xp_gained * 0.7) - 572,
  ]);
  expect(crew_growth[4]).toMatchObject({ current_level: 10, current_rating: 'Jet' });
});

test('a flight is paid only once, even if the answer gets lost and the client asks again', async () => {
  const { player, token, settlement } = await flyHome();
  const requestId = randomUUID();
  gameServer.switches.drop({ path: '/v1/missions/complete' });
  await expect(player.call('POST /v1/missions/complete', { offer_token: token }, requestId)).rejects.toThrow('fetch failed');
  const { economy } = await player.call('POST /v1/economy/loan/borrow', { amount: 5000 });

  const again = await player.ask('POST /v1/missions/complete', { offer_token: token }, requestId);
  expect(again.headers.get('x-idempotent-replay')).toBe('1');
  expect(again.data?.economy).toEqual(economy);
  expect(economy.balance).toBe(105_000 + settlement.net_earned);

  const underAnotherId = await player.call('POST /v1/missions/complete', { offer_token: token });
  expect(underAnotherId.settlement).toEqual(again.data?.settlement);
  expect(underAnotherId.economy).toEqual(economy);
});

test('a flight that landed before the server restarted is paid afterwards', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'sandbox-'));
  const before = await startGameServer({ folder });
  const player = createTestPlayer(before);
  const { aircraft_instance_id } = await player.foundCompany();
  const token = await acceptOffer(player, aircraft_instance_id);
  const { settlement } = await landFlight(player, token, aircraft_instance_id);
  await before.close();

  const after = await startGameServer({ folder });
  const paid = await createTestPlayer(after).call('POST /v1/missions/complete', { offer_token: token });
  expect(paid.economy.balance).toBe(100_000 + settlement.net_earned);
  await after.close();
  rmSync(folder, { recursive: true });
});

test("a dispatcher's skills count only for missions that depart near the hub", async () => {
  const company = await createTestCompany(gameServer, (context) => {
    employ(context, 'DSP001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
  });
  const signedAt = async (dep_icao: string, arr_icao: string, distance_nm: number) => {
    company.change(({ game }) => {
      game.company.current_airport_icao = dep_icao;
    });
    const offer = { ...incheonToGimpoProposal, arr_icao, route: { ...incheonToGimpoProposal.route, distance_nm } };
    const wish = { dep_icao, assigned_aircraft_instance_id: null, offers: [offer] };
    return (await company.call('POST /v1/missions/sign-offers', wish)).offers[0]?.dispatcher_snapshot;
  };
  expect(await signedAt('RKSI', 'RKSS', 17)).toMatchObject({ member: { skills: expect.arrayContaining(['D0P']) } });
  expect(await signedAt('KJFK', 'KLGA', 9)).toBeNull();
});

test('a flight wears out the aircraft as the hangar announces, with any aircraft, mechanics and landing', async () => {
  const { change, aircraft: instance_id, ...player } = await createTestCompany(gameServer);
  const route = { ...incheonToGimpoProposal.route, distance_nm: 238 };
  for (let round = 0; round < Number(process.env.ROUNDS ?? 60); round += 1) {
    const [from = '', to = ''] = Math.random() < 0.5 ? ['RKSI', 'RKPC'] : ['RKPC', 'RKSI'];
    const landing_grade = pickRandom(landingGrades);
    const announced = change((context) => {
      const { game } = context;
      game.employees = [];
      for (const id of ['MEC001', 'MEC003', 'MEC009', 'MEC012']) {
        if (Math.random() < 0.5) employ(context, id, { status: 'ASSIGNED', assigned_icao: 'RKSI' });
      }
      game.company.current_airport_icao = from;
      const aircraft_type_id = pickRandom(['SP001', 'MP001', 'TP001', 'JT001', 'AL001']);
      const hours = { hobbs_hours: 100, remaining_life_hours: 250 };
      const own = Object.assign(findAircraft(context, instance_id), { aircraft_type_id, location_icao: from, ...hours });
      own.last_maintenance_hobbs = 100 - previewMaintenanceStatus(context, own).intervalH * (0.6 + Math.random() / 2);
      return previewMaintenanceStatus(context, own);
    });
    const offer_token = await acceptOffer(player, instance_id, { arr_icao: to, route }, from);
    await landFlight(player, offer_token, instance_id, { landing_grade });
    await player.call('POST /v1/missions/complete', { offer_token });

    const landed = change((context) => {
      const own = findAircraft(context, instance_id);
      return { ...own, isDue: previewMaintenanceStatus(context, own).overdue };
    });
    // Besides the flight, the Hobbs meter counts 25 minutes on the ground.
    const hours = landed.hobbs_hours - 100;
    const extraWear = 250 - landed.remaining_life_hours - (hours - 25 / 60);
    if (announced.overdue) expect(extraWear).toBeGreaterThan(2);
    else if (announced.remainingH > hours) expect(extraWear).toBeCloseTo(0, 1);
    if (landing_grade === 'Structural' || landing_grade === 'Crash') expect(landed.isDue).toBe(true);
  }
});

describe('the server refuses impossible mission offers', async () => {
  const { player, aircraft: own } = await flyHome();
  type Attempt = { dep?: string; arr?: string; distance_nm?: number; aircraft?: string };
  test.each<[string, Attempt, string]>([
    ["from an airport where the player isn't", { dep: 'RKSS' }, 'WRONG_LOCATION'],
    ["for an aircraft that the company doesn't have", { aircraft: randomUUID() }, 'AIRCRAFT_NOT_AVAILABLE'],
    ['to an airport that is farther away than the offer says', { distance_nm: 14 }, 'OFFER_REJECTED'],
    ['to an unknown airport', { arr: 'NONE' }, 'OFFER_REJECTED'],
  ])('a mission offer %s is refused', async (_, { dep = 'RKSI', arr = 'RKSS', distance_nm = 17, aircraft = own }, code) => {
    const route = { ...incheonToGimpoProposal.route, distance_nm };
    const offer = acceptOffer(player, aircraft, { arr_icao: arr, route }, dep);
    await expect(offer).rejects.toThrow(code);
  });
});

test("a flight isn't paid if it hasn't landed, or if its offer is forged or belongs to another player", async () => {
  const { player, aircraft, token } = await flyHome();
  const other = createTestPlayer(gameServer, 'other');
  await other.foundCompany();
  const complete = (offer_token: string, who = player) => who.ask('POST /v1/missions/complete', { offer_token });
  expect((await complete(token, other)).refusal).toBe('INVALID_OFFER');
  expect((await complete(`${token.slice(0, -4)}AAAA`)).refusal).toBe('INVALID_OFFER');
  expect((await complete(await acceptOffer(player, aircraft))).refusal).toBe('NO_SESSION');
});
