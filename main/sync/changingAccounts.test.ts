import { expect, test, vi } from 'vitest';
import { createRandomNumberGenerator } from '../../gameServer/clockAndRandomNumbers.ts';
import { employ } from '../../gameServer/testCompany.ts';
import { exampleCrewFlight } from '../../gameServer/testFlightRequests.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import { createRandomlyActingPlayer } from '../../gameServer/testRandomlyActingPlayer.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { startTestProgram } from './testProgram.ts';

/** For a long run: `STEPS=2000 SEED=3 npx vitest run main/sync/changingAccounts --testTimeout=0`. */
const steps = Number(process.env.STEPS ?? 60);
const seed = Number(process.env.SEED);

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const pilots = Array.from({ length: 40 }, (_, number) => `PLT${String(number + 1).padStart(3, '0')}`);
const accounts = ['pilot-one', 'pilot-two', 'pilot-three'];

test('when players take turns at one computer and also play on others, the save always agrees with the server', async () => {
  const { next } = createRandomNumberGenerator(seed);
  const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(next() * values.length)] as Value;
  switches.pace({ seed, ai_total_sec: 1800 });
  const elsewhere = await Promise.all(
    accounts.map((name) => createRandomlyActingPlayer(gameServer, next, createTestPlayer(gameServer, name))),
  );

  let game = await startTestProgram(gameServer);
  let account = '';
  const enter = async (name: string) => {
    account = name;
    await game.signIn(name);
  };
  const seen: Record<string, number> = {};
  const count = (what: string) => {
    seen[what] = (seen[what] ?? 0) + 1;
  };
  /** Synchronises until the save agrees with the server, as the page does. Returns how many attempts that took. */
  const synchronise = async (): Promise<number> => {
    for (let attempt = 1; ; attempt += 1) {
      const reconciled = await game.authAPI.reconcileAccount(account, {}).catch((error: Error) => error.message);
      const { phase, errorCode } = await game.v1API.authoritySync();
      if (phase === 'READY' && typeof reconciled !== 'string') return attempt;
      count(`${typeof reconciled === 'string' ? reconciled : ''} ${errorCode ?? phase}`);
      if (attempt === 5 || !isDisturbed) throw new Error(`${JSON.stringify(reconciled)} ${phase} ${errorCode}`);
      switches.calm({});
    }
  };
  /** True when a request is going to be cut off or refused, so that a synchronisation may fail. */
  let isDisturbed = false;
  const disturb = (...paths: string[]) => {
    isDisturbed = true;
    const order = { path: oneOf(paths), google_sub: account };
    if (next() < 0.6) switches.drop(order);
    else switches.refuse({ ...order, status: 503, code: 'BUSY' });
  };

  /** Seats a captain in a parked aircraft, and sends both on a mission. */
  const startCrew = async () => {
    const isStanding = ({ ai_status }: OwnedAircraftRow) => ai_status === 'IDLE' || ai_status === 'AWAITING_APPROVAL';
    const standing = (await game.v1API.getMovementProjectionAsync()).aircraft.filter(isStanding);
    if (standing.length === 0) return;
    const { ai_status: expectedState, dispatch_countdown_until: expectedCountdown, ...aircraft } = oneOf(standing);
    const { id, parked_icao, server_instance_id } = aircraft;
    gameServer.change(account, (turn) => {
      const { employees } = turn.game;
      const left = { assigned_aircraft_instance_id: null, pilot_slot: null, status: 'UNASSIGNED' } as const;
      for (const one of employees) if (one.assigned_aircraft_instance_id === server_instance_id) Object.assign(one, left);
      const captain = pilots.find((type) => employees.every(({ employee_type_id }) => employee_type_id !== type));
      const seat = { assigned_aircraft_instance_id: server_instance_id, pilot_slot: 'CAPTAIN', status: 'ASSIGNED' } as const;
      const seated = { ...seat, current_rating: 'Single', location_icao: parked_icao } as const;
      if (captain) employ(turn, captain, seated);
      // In a long run, the company may have hired all pilots already. Then an unassigned one takes the seat.
      const isFree = ({ role, status, contract_status }: (typeof employees)[number]) =>
        role === 'PILOT' && status === 'UNASSIGNED' && contract_status === 'CONTRACTED';
      if (!captain) Object.assign(employees.find(isFree) ?? {}, seated);
    });
    await synchronise();
    game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown });
    if (next() < 0.5) disturb('/v1/ai-missions/start');
    const arrival = oneOf(['RKSI', 'RKSS', 'RKPC'].filter((icao) => icao !== parked_icao));
    const result = await game.v1API.aiStart(id, { ...exampleCrewFlight, departure: parked_icao ?? '', arrival });
    count(`start ${result.ok || `${result.code} ${result.message}`}`);
    if (next() < 0.3) {
      const reserved = { id, event: 'RESERVE_HUB_MOVE', expectedState: 'ON_MISSION_AI', expectedCountdown: null } as const;
      count(`reserved ${game.v1API.applyLocalAircraftIntent(reserved).ok}`);
    }
  };
  const happenings: Readonly<Record<string, () => Promise<unknown>>> = {
    playElsewhere: async () => {
      const player = oneOf(elsewhere);
      for (let wishes = 0; wishes < 5; wishes += 1) {
        await player.act(await player.call('GET /v1/state/sync', {})).catch(() => undefined);
      }
    },
    grow: async () => switches.grant({ google_sub: account, economy: { balance: 2_000_000, special_currency: 90, level: 15 } }),
    borrow: async () => {
      if (next() < 0.5) disturb('/v1/economy/loan');
      await game.v1API.loanBorrow(1000);
    },
    draw: () => game.v1API.gachaRoll(oneOf(['PILOT', 'MECHANIC']), 5),
    startCrew,
    /** Lets all flights arrive on the server. The program isn't told, as if the player had used another computer. */
    arrive: async () => {
      switches.clock({ advance_sec: 86_400 });
      const { call, ask } = createTestPlayer(gameServer, account);
      for (const { session_id, total_sec } of (await call('POST /v1/ai-missions/resume', {})).sessions) {
        await ask('POST /v1/ai-missions/collect', { session_id, claimed_elapsed_sec: total_sec });
      }
      for (const { instance_id, transit_to_icao, transit_arrives_at } of (await call('GET /v1/state/sync', {})).aircraft) {
        const transit = { aircraft_instance_id: instance_id, expected_arrives_at: transit_arrives_at };
        if (transit_to_icao) await ask('POST /v1/operations/transit/arrive', { ...transit, to_icao: transit_to_icao });
      }
    },
    passTime: async () => switches.clock({ advance_sec: Math.floor(next() * 86_400) }),
    disturb: async () => disturb('/v1/state/sync', '/v1/ai-missions', '/v1/ai-missions/resume'),
    backUp: () => game.cloudSaveAPI.triggerUpload(),
    changeAccount: async () => {
      await game.signOut();
      await enter(oneOf(accounts));
      if (next() < 0.5) disturb('/save/status', '/save/download', '/v1/state/sync', '/v1/ai-missions');
    },
    restart: async () => {
      await game.close();
      game = await startTestProgram(gameServer, game.machine);
      await game.v1API.ping();
    },
  };

  await enter('pilot-one');
  await synchronise();
  for (let step = 0; step < steps; step += 1) {
    const [name, happen] = oneOf(Object.entries(happenings));
    await happen();
    const attempts = await synchronise().catch((error: Error) => {
      throw new Error(`${step} ${name}: ${error.message}`);
    });
    count(`${attempts} attempts`);
    // The program repeats requests without an answer by itself, so the save may need a moment.
    await vi.waitFor(async () => {
      const { saved, onServer } = await game.compare(account);
      expect(saved, `${step} ${name}`).toEqual(onServer);
    });
    switches.calm({});
    isDisturbed = false;
  }
  if (process.env.STEPS) process.stdout.write(`${JSON.stringify(seen, null, 1)}\n`);
  await game.end();
});
