import { afterEach, expect, test } from 'vitest';
import type { EndpointContext } from '../../gameServer/endpointDefinition.ts';
import { createAircraft } from '../../gameServer/fleet/createAircraft.ts';
import { refuseIfMissing } from '../../gameServer/refusals.ts';
import { addCaptainToAircraft, employ } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { readStoredMissionCrewState } from '../save/storedMission.ts';
import { openTestCompany } from './testSaveWithServer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
afterEach(() => switches.calm({}));

const createCompany = (prepare?: (turn: EndpointContext) => void) => openTestCompany(gameServer, prepare);
const purchase = { aircraft_type_id: 'SP001', pickup_icao: 'RKSI', registration: 'HL1000', discount_item_id: null };

test("if a server reply can't be written into the save completely, none of it is written", async () => {
  const { v1Caller, gameState, compare, read, pushToWindow } = await createCompany();
  const before = read('SELECT * FROM owned_aircraft');
  // This trigger refuses the money, which is written last. So the writing fails after everything else has been written.
  gameState.exec("CREATE TRIGGER full BEFORE UPDATE OF balance ON user_status BEGIN SELECT RAISE(ABORT, 'DISK_FULL'); END");
  const buy = () => v1Caller.mutate('purchaseAircraft', purchase, 'purchase');
  expect(await buy()).toMatchObject({ ok: false, code: 'LOCAL_PROJECTION_FAILED', retryable: true });
  expect(read('SELECT * FROM owned_aircraft')).toEqual(before);
  expect(pushToWindow).not.toHaveBeenCalledWith('v1:movement-projected', expect.anything());
  expect(await v1Caller.mutate('loanBorrow', { amount: 1 }, 'borrow')).toMatchObject({ code: 'LOCAL_PROJECTION_PENDING' });

  gameState.exec('DROP TRIGGER full');
  expect(await buy()).toMatchObject({ ok: true, replayed: true, projection: { aircraft: { length: 2 } } });
  expect(await v1Caller.mutate('loanBorrow', { amount: 1 }, 'borrow')).toMatchObject({ ok: true });
  const { saved, onServer } = await compare();
  expect(saved).toEqual(onServer);
});

test("an outdated answer that the server repeats doesn't block later requests", async () => {
  const { v1Caller, hasProjectionFailure, compare } = await createCompany();
  // The answer to the weekly settlement gets lost. The server repeats it only after the purchase, so it is out of date.
  const settle = () => v1Caller.mutate('settleWeek', { loyalties: [] }, 'settle-week');
  await gameServer.loseAnswers('/v1/economy/settle-week', async () => {
    expect(await settle()).toMatchObject({ code: 'NETWORK_ERROR' });
    expect(await v1Caller.mutate('purchaseAircraft', purchase, 'purchase')).toMatchObject({ ok: true });
  });
  expect(await settle()).toMatchObject({ ok: true, replayed: true });
  expect(hasProjectionFailure()).toBe(false);
  const { saved, onServer } = await compare();
  expect(saved).toEqual(onServer);
});

test("when the server repeats old answers, they don't undo newer changes in the save", async () => {
  let captain = '';
  const company = await createCompany((turn) => {
    captain = addCaptainToAircraft(turn).instance_id;
  });
  const { v1Caller, call, takeOver, compare, commitTrustedMovementResponse, shownRequests } = company;
  const { aircraft, ...bought } = await call('POST /v1/aircraft/purchase', purchase);
  const { instance_id } = aircraft;
  const seat = { instance_id: captain, aircraft_instance_id: instance_id, pilot_slot: 'CAPTAIN', icao: null } as const;
  const seated = await call('POST /v1/employees/assign', seat);
  await call('POST /v1/aircraft/sell', { instance_id });
  await takeOver();

  const repeat = () => {
    commitTrustedMovementResponse('/v1/aircraft/purchase', purchase, { aircraft, ...bought }, 'purchase');
    commitTrustedMovementResponse('/v1/employees/assign', seat, seated, 'seat');
  };
  expect(repeat).toThrow('MOVEMENT_ECONOMY_PROJECTION_FAILED');
  for (const request of ['purchase', 'seat']) shownRequests.add(request);
  repeat();
  const { saved, onServer } = await compare();
  expect(saved).toEqual(onServer);
  expect(await v1Caller.mutate('loanBorrow', { amount: 1 }, 'borrow')).toMatchObject({ ok: true });
});

test('the save accepts two aircraft with the same registration from the server', async () => {
  const { v1Caller, read } = await createCompany();
  for (const wish of ['first', 'second']) {
    expect(await v1Caller.mutate('purchaseAircraft', purchase, wish)).toMatchObject({ ok: true });
  }
  expect(read("SELECT reg FROM owned_aircraft WHERE reg = 'HL1000'")).toHaveLength(2);
});

test('whichever ids are damaged in the save, a synchronisation succeeds, and no aircraft or employee is lost or doubled', async () => {
  const company = await createCompany((turn) => {
    for (const id of ['TP011', 'JT006']) {
      const type = refuseIfMissing(turn.reference.aircraft.getById(id));
      turn.game.aircraft.push(createAircraft(type, { at: 'RKSI' }));
    }
    for (const person of ['PLT001', 'PLT002', 'MEC001']) employ(turn, person);
  });
  const { gameState: db, takeOver, compare, change } = company;
  const oneOf = <Value>(values: readonly Value[]) => values[Math.floor(Math.random() * values.length)] as Value;
  for (let round = 0; round < Number(process.env.ROUNDS ?? 50); round += 1) {
    for (const [table, key, column] of [
      ['owned_aircraft', 'id', 'server_instance_id'],
      ['owned_aircraft', 'id', 'server_instance_id'],
      ['hired_employees', 'hired_id', oneOf(['server_instance_id', 'employee_id'])],
    ] as const) {
      const rows = db.prepare<[], { id: number; value: unknown }>(`SELECT ${key} AS id, ${column} AS value FROM ${table}`).all();
      // In a save from another computer, a local id can belong to another aircraft or employee than on the server.
      const shift = Math.floor(Math.random() * rows.length);
      change(({ game }) => {
        for (const [at, one] of (table === 'owned_aircraft' ? game.aircraft : game.employees).entries()) {
          one.local_id = rows[(at + shift) % (rows.length + 1)]?.id ?? null;
        }
      });
      const value = oneOf([null, '', 'unknown', 5, Buffer.alloc(1), oneOf(rows).value]);
      db.prepare(`UPDATE OR IGNORE ${table} SET ${column} = ? WHERE ${key} = ?`).run(value, oneOf(rows).id);
    }
    await takeOver();
    const { saved, onServer } = await compare();
    expect(saved).toEqual(onServer);
  }
});

test("a reply that doesn't name an employee's type leaves the employee in the save", async () => {
  const { commitTrustedMovementResponse, readServer, read } = await createCompany();
  const before = read('SELECT * FROM hired_employees');
  const [{ instance_id } = { instance_id: '' }] = (await readServer()).state.employees;
  commitTrustedMovementResponse('/v1/employees/assign', {}, { employees: [{ instance_id }] }, 'seat');
  expect(read('SELECT * FROM hired_employees')).toEqual(before);
});

test("assigning an employee to an airport doesn't change the crew of the player's accepted mission", async () => {
  let ids = { captain: '', dispatcher: '' };
  const { v1Caller, gameState } = await createCompany((turn) => {
    ids = {
      captain: addCaptainToAircraft(turn).instance_id,
      dispatcher: employ(turn, 'DSP001').instance_id,
    };
  });
  const mission = { id: 'm', token: 'offer', selectedAircraftId: 1 };
  gameState.prepare("UPDATE user_status SET active_mission_json = ?, active_mission_phase = 'IDLE'").run(JSON.stringify(mission));
  const post = { instance_id: ids.dispatcher, aircraft_instance_id: null, pilot_slot: null, icao: 'RKSI' };
  const result = await v1Caller.mutate('employeeAssign', post, 'assign');
  const crewSnapshot = expect.objectContaining({ state: 'CONFIRMED', captainInstanceId: ids.captain });
  expect(result).toMatchObject({ ok: true, projection: { missionCrew: { offerToken: 'offer', crewSnapshot } } });
  expect(readStoredMissionCrewState(gameState).mission?.crewSnapshot).toEqual(crewSnapshot);
});
