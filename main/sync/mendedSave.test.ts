import { expect, test, vi } from 'vitest';
import { createTestCompany, seatCaptain } from '../../gameServer/testCompany.ts';
import { exampleCandidate } from '../../gameServer/testFlight.ts';
import { startTestSandbox } from '../../gameServer/testSandbox.ts';
import { startSharedProgram } from './testProgram.ts';

const sandbox = await startTestSandbox();
const game = await startSharedProgram({ ...sandbox, haste: 30 });

test('an answer that could not be written holds up the player for a moment, though nobody asks for it again', async () => {
  const { googleSub } = await createTestCompany(sandbox, (turn) => void seatCaptain(turn));
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const { id, ai_status: expectedState } = await game.readAircraft();
  game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });

  game.readSave((db) => db.exec("CREATE TRIGGER full BEFORE INSERT ON ai_missions BEGIN SELECT RAISE(ABORT, 'DISK_FULL'); END"));
  expect(await game.v1API.aiStart(id, exampleCandidate)).toMatchObject({ code: 'LOCAL_PROJECTION_FAILED' });
  expect(await game.v1API.checkRidePay(1)).toMatchObject({ code: 'LOCAL_PROJECTION_PENDING' });
  game.readSave((db) => db.exec('DROP TRIGGER full'));
  await vi.waitFor(async () => expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true }));
});

test('a crew whose aircraft has lost its row lands and is paid all the same, and the player can go on', async () => {
  const { googleSub } = await createTestCompany(sandbox, (turn) => void seatCaptain(turn));
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const { id, ai_status: expectedState } = await game.readAircraft();
  game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });
  expect(await game.v1API.aiStart(id, exampleCandidate)).toMatchObject({ ok: true });

  game.readSave((db) => db.exec('DELETE FROM owned_aircraft; DELETE FROM hired_employees'));
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
  const [mission] = (await game.v1API.getMovementProjectionAsync()).aiMissions;
  sandbox.switches.clock({ advance_sec: mission?.total_sec ?? 0 });
  expect(await game.v1API.aiCollect(mission?.server_session_id ?? '', mission?.total_sec ?? 0)).toMatchObject({ ok: true });
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true });
});
