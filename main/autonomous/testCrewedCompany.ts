/** For tests: a company whose only aircraft waits for its captain's first mission. */
import { expect } from 'vitest';
import type { GameServer } from '../../gameServer/startGameServer.ts';
import { addCaptainToAircraft, createTestCompany } from '../../gameServer/testCompany.ts';
import type { TestProgram } from '../sync/testProgram.ts';

/** Creates the company, signs in as its player, and allows the captain to start missions. */
export const createCrewedCompany = async (gameServer: GameServer, game: TestProgram, icao = 'RKSI') => {
  const company = await createTestCompany(gameServer, (turn) => {
    for (const aircraft of turn.game.aircraft) aircraft.location_icao = icao;
    addCaptainToAircraft(turn);
  });
  expect(await game.enter(company.googleSub)).toMatchObject({ phase: 'READY' });
  const { id, ai_status: expectedState } = await game.readAircraft();
  game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });
  return { ...company, id };
};
