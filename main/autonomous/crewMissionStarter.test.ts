import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { exampleCrewFlight } from '../../gameServer/testFlightRequests.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import type { ServerAircraft } from '../../rules/records/server/company.ts';
import { isAircraftBusy } from '../../rules/serverRefusalReason.ts';
import { startSharedProgram } from '../sync/testProgram.ts';
import { readAiStartRequest } from './crewMissionStarter.ts';
import { createCrewedCompany } from './testCrewedCompany.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const START = '/v1/ai-missions/start';
const game = await startSharedProgram(gameServer);
afterEach(() => switches.calm({}));

const enterCompany = () => createCrewedCompany(gameServer, game);
const countStarts = () => switches.log().filter(({ path }) => path === START).length;

test("a crew's mission is started once, even after two clicks and a lost answer", async () => {
  const { id, call } = await enterCompany();
  const before = countStarts();
  switches.drop({ path: START });
  const [first, second] = await Promise.all([1, 2].map(() => game.v1API.aiStart(id, exampleCrewFlight)));
  expect(first).toMatchObject({ ok: false, code: 'NETWORK_ERROR' });
  expect(second).toEqual(first);
  expect(countStarts() - before).toBe(1);
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await game.readAircraft()).toMatchObject({ ai_status: 'ON_MISSION_AI' });
  expect((await call('GET /v1/ai-missions', {})).sessions).toHaveLength(1);
  expect(await game.v1API.pendingRequests()).toEqual([]);
});

test("a crew leaves by itself once the server is back, even if the player isn't flying any more", async () => {
  const { id } = await enterCompany();
  switches.drop({ path: START });
  expect(await game.v1API.aiStart(id, exampleCrewFlight)).toMatchObject({ code: 'NETWORK_ERROR' });
  await expect.poll(() => game.readAircraft()).toMatchObject({ ai_status: 'ON_MISSION_AI' });
  expect(await game.v1API.pendingRequests()).toEqual([]);
});

test('if the server refuses a mission because the aircraft already flies another one, the other mission is added to the save', async () => {
  const { id, call, aircraft: aircraft_instance_id } = await enterCompany();
  await call('POST /v1/ai-missions/start', { aircraft_instance_id, candidate: exampleCrewFlight });
  const answer = await game.v1API.aiStart(id, exampleCrewFlight);
  expect(!answer.ok && isAircraftBusy(answer)).toBe(true);
  expect(await game.readAircraft()).toMatchObject({ ai_status: 'ON_MISSION_AI' });
});

test('if the server temporarily refuses to start a mission, the next synchronisation still succeeds', async () => {
  const { id } = await enterCompany();
  switches.refuse({ path: START, inner_code: 'AIRCRAFT_BUSY', retryable: true });
  expect(await game.v1API.aiStart(id, exampleCrewFlight)).toMatchObject({ ok: false, retryable: true });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
});

test("a mission whose load factor isn't a number is never sent to the server", async () => {
  const { id } = await enterCompany();
  const before = countStarts();
  const broken = { ...exampleCrewFlight, loadFactor: Number.NaN };
  expect(await game.v1API.aiStart(id, broken)).toMatchObject({ ok: false, code: 'NO_CANDIDATE', retryable: false });
  expect(countStarts()).toBe(before);
  expect(await game.v1API.pendingRequests()).toEqual([]);
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
});

test('an unanswered request to start a mission is dropped if the aircraft no longer belongs to the company', async () => {
  const { id, change, aircraft } = await enterCompany();
  switches.refuse({ path: START, status: 503, code: 'BUSY' });
  expect(await game.v1API.aiStart(id, exampleCrewFlight)).toMatchObject({ ok: false, retryable: true });
  change((turn) => {
    const isOther = ({ instance_id }: Pick<ServerAircraft, 'instance_id'>) => instance_id !== aircraft;
    turn.game.aircraft = turn.game.aircraft.filter(isOther);
    for (const one of turn.game.employees) {
      Object.assign(one, { assigned_aircraft_instance_id: null, pilot_slot: null, status: 'UNASSIGNED' });
    }
  });
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await game.v1API.pendingRequests()).toEqual([]);
});

test("if the stored request to start a mission is damaged, the mission is added to the save from the server's list of missions", async () => {
  const { id } = await enterCompany();
  switches.drop({ path: START });
  expect(await game.v1API.aiStart(id, exampleCrewFlight)).toMatchObject({ code: 'NETWORK_ERROR' });
  const journal = path.join(game.machine.folders.userData, 'request-journal.json');
  writeFileSync(journal, readFileSync(journal, 'utf8').replace('loadFactor', 'other'));
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await game.v1API.pendingRequests()).toEqual([]);
  expect(await game.readAircraft()).toMatchObject({ ai_status: 'ON_MISSION_AI' });
});

test("a started mission gets into the save even if the server's answer is lost and the disk is full for a while", async () => {
  const { id } = await enterCompany();
  switches.drop({ path: START });
  expect(await game.v1API.aiStart(id, exampleCrewFlight)).toMatchObject({ code: 'NETWORK_ERROR' });
  const fullDisk = "CREATE TRIGGER full_disk BEFORE UPDATE ON user_status BEGIN SELECT RAISE(ABORT, 'full'); END";
  game.readSave((db) => db.exec(fullDisk));
  expect(await game.v1API.loanBorrow(1000)).toMatchObject({ code: 'LOCAL_PROJECTION_FAILED' });
  game.readSave((db) => db.exec('DROP TRIGGER full_disk'));
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await game.readAircraft()).toMatchObject({ ai_status: 'ON_MISSION_AI' });
});

const json = JSON.stringify(exampleCrewFlight);
test.each([
  [`ai-start:a1:${json}`, { aircraft_instance_id: 'a1', candidate: exampleCrewFlight }],
  [`ai-start:a1:${json.replace('"loadFactor":', '"other":')}`, null],
  [`ai-start:a1:{`, null],
  [`relocate:a1:${json}`, null],
  [null, null],
])('a stored request to start a mission is read only if it is valid (stored text: %s)', (fingerprint, request) => {
  expect(readAiStartRequest({ fingerprint })).toEqual(request);
});
