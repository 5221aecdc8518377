/*
 * Checks what a client gets when it sends a request again after the company has changed in
 * between. Each test makes its own company on one shared sandbox, and `askTwice` keeps a fixed
 * order: first request, change, same request again. `call` gives the reply's data, while `ask`
 * gives status, refusal and data together, so that a refusal can be compared too.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, describe, expect, test } from 'vitest';
import type { ServerCallName, ServerReplyData, ServerRequest } from '../rules/records/server/calls.ts';
import { createTestCompany, seatCaptain } from './testCompany.ts';
import { exampleCandidate } from './testFlight.ts';
import { startTestSandbox } from './testSandbox.ts';

const sandbox = await startTestSandbox();
afterEach(() => sandbox.switches.clock({ reset: true }));

/** With a pilot in its one aircraft, and a request that is sent twice while something else happens. */
const createCompany = async () => {
  let pilot = '';
  const company = await createTestCompany(sandbox, (turn) => {
    pilot = seatCaptain(turn, { dup_cards: 1 }).instance_id;
  });
  const askTwice = async <Name extends ServerCallName>(
    name: Name,
    request: ServerRequest<Name>,
    meanwhile: (first: ServerReplyData<Name>) => Promise<unknown>,
  ) => {
    // Both sends share this id, which marks the second as a repeat. Calls made in `meanwhile` are
    // given no such id and count as requests of their own.
    const id = randomUUID();
    await meanwhile(await company.call(name, request, id));
    return company.ask(name, request, id);
  };
  return { ...company, pilot, askTwice };
};

describe('an answer that is repeated', () => {
  test('is refused for good where it tells the way of an aircraft that was sold since', async () => {
    const { call, change, askTwice, aircraft: aircraft_instance_id } = await createCompany();
    const ferry = { aircraft_instance_id, to_icao: 'RKPC', kind: 'FERRY' } as const;
    const again = await askTwice('POST /v1/operations/relocate', ferry, async () => {
      // Ends the ferry directly in the game, so that the sale meets an aircraft without a
      // destination.
      change(({ game }) => Object.assign(game.aircraft[0] ?? {}, { transit_to_icao: null }));
      await call('POST /v1/aircraft/sell', { instance_id: aircraft_instance_id });
    });
    expect(again).toMatchObject({ status: 409, refusal: 'AIRCRAFT_NOT_AVAILABLE' });
  });

  test('shows the shop as it is now', async () => {
    const { call, askTwice } = await createCompany();
    const { items } = await call('GET /v1/shop', { icao: 'RKSI' });
    const [many] = items.toSorted((a, b) => b.quantity - a.quantity);
    const wish = { icao: 'RKSI', item_id: many?.item_id ?? '' };
    const { data } = await askTwice('POST /v1/shop/buy', wish, () => call('POST /v1/shop/buy', wish));
    expect(data?.shop).toEqual({ icao: 'RKSI', ...(await call('GET /v1/shop', { icao: 'RKSI' })) });
    // One unit from the first send and one from `meanwhile` make 2. A repeat that bought again
    // would give 3.
    expect(data?.inventory).toMatchObject([{ quantity: 2 }]);
  });

  test('brings back nobody who was dismissed, and no mission that was called off', async () => {
    const { call, askTwice, aircraft, pilot: instance_id } = await createCompany();
    const start = { aircraft_instance_id: aircraft, candidate: exampleCandidate };
    const cancelled = await askTwice('POST /v1/ai-missions/start', start, ({ session }) =>
      call('POST /v1/ai-missions/cancel', session),
    );
    expect(cancelled.data?.session.status).toBe('CANCELLED');

    const promotion = { instance_id, action: 'PROMOTE_WITH_CARD' } as const;
    const promoted = await askTwice('POST /v1/employees/enhance', promotion, () =>
      call('POST /v1/employees/fire', { instance_id }),
    );
    // `employee` follows the dismissal, while `enhance` has no reader and stays as first answered,
    // so the promotion to tier 1 is still told.
    expect(promoted.data).toMatchObject({ employee: { contract_status: 'PENDING' }, enhance: { to_tier: 1 } });
  });
});
