import { randomUUID } from 'node:crypto';
import type { ReactNode } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, onTestFinished, test } from 'vitest';
import { settleWeek } from '../../../gameServer/company/weeklySettlement.ts';
import type { EndpointContext } from '../../../gameServer/endpointDefinition.ts';
import { createAircraft } from '../../../gameServer/fleet/createAircraft.ts';
import { refuseIfMissing } from '../../../gameServer/refusals.ts';
import { employ } from '../../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { startTestProgram } from '../../../main/sync/testProgram.ts';
import { openPage } from '../../settlement/testLandedFlight.ts';

/** For a long run: `ROUNDS=500 SEED=3 npm test -- renderer/company/office/announcedRent --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 10);

const upTo = (most: number): number => Math.floor(Math.random() * (most + 1));

/** A large, a medium and a small airport. */
const airports = ['RKSI', 'RKPU', 'RK13'] as const;

const addAircraft = ({ game, reference }: EndpointContext): void => {
  game.aircraft.push(createAircraft(refuseIfMissing(reference.aircraft.getById('SP001')), { at: 'RKSI' }));
};

/** Moves the hub. Returns the airport where it was. */
const moveHub = ({ game: { company } }: EndpointContext, icao: string): string => {
  const before = company.hub?.icao ?? '';
  company.hub = { ...company.hub, icao };
  return before;
};

const changeEverything = (turn: EndpointContext): void => {
  const { game } = turn;
  moveHub(turn, airports[upTo(2)] ?? '');
  Object.assign(game.company, { office_level: 1 + upTo(3), current_airport_icao: airports[upTo(2)] });
  game.economy.level = 1 + upTo(49);
  game.aircraft = [];
  for (let left = upTo(12); left > 0; left -= 1) addAircraft(turn);
  game.employees = [];
  // This employee has the skill that lowers the rent.
  if (upTo(1) === 1) employ(turn, 'HRM002', { status: 'ASSIGNED', assigned_icao: 'RKSI', current_level: 1 + upTo(49) });
};

const chargeRent = (turn: EndpointContext): string => {
  turn.game.economy.next_settlement_at = turn.time;
  return `$${settleWeek(turn)?.costs.rent_fee.toLocaleString('en')}`;
};

test('before the player moves the hub or buys an aircraft, they read how the weekly rent changes', async () => {
  const gameServer = await startTestGameServer();
  const program = await startTestProgram(gameServer);
  onTestFinished(program.end);
  const player = randomUUID();
  await program.foundCompany(player);
  const { updateCompanyFromServer } = await openPage(program);
  const { usePlayerStore } = await import('../../state/playerStore.ts');
  const { useStaffStore } = await import('../../state/staffStore.ts');
  const { loadAirports, useAirports } = await import('../../state/referenceData.ts');
  const { HubTransferModal } = await import('../hub/HubTransferModal.tsx');
  const { RentWithNewAircraft } = await import('../../market/RentWithNewAircraft.tsx');
  await loadAirports(airports);

  const readChange = (element: ReactNode) =>
    /(\$[\d,]+) → (\$[\d,]+)\//.exec(renderToStaticMarkup(element))?.slice(1) ?? 'no change';
  for (let round = 0; round < rounds; round += 1) {
    gameServer.change(player, changeEverything);
    await updateCompanyFromServer();
    // Without a browser, React renders the stores' initial states.
    for (const store of [usePlayerStore, useStaffStore, useAirports]) Object.assign(store.getInitialState(), store.getState());
    const announced = [readChange(<HubTransferModal />), readChange(<RentWithNewAircraft />)];

    const charged = gameServer.change(player, (turn) => {
      const before = chargeRent(turn);
      const hub = moveHub(turn, turn.game.company.current_airport_icao ?? '');
      const moved = chargeRent(turn);
      moveHub(turn, hub);
      addAircraft(turn);
      return [moved, chargeRent(turn)].map((after) => (after === before ? 'no change' : [before, after]));
    });
    expect(announced).toEqual(charged);
  }
});
