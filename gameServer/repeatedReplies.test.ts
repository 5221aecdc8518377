/*
 * Sends requests twice under one id and changes the company between the two sends, to see which
 * parts of the second answer follow the change. The company and its pilot are made anew for each
 * test, whereas the server is shared and its clock is reset afterwards. A sale leads to a refusal,
 * a purchase to the present stock, and a dismissal or cancellation to a reply that no longer shows
 * the employee or the mission as active.
 */
import { randomUUID } from 'node:crypto';
import { afterEach, describe, expect, test } from 'vitest';
import type { ServerCallName, ServerReplyData, ServerRequest } from '../rules/records/server/calls.ts';
import { addCaptainToAircraft, createTestCompany } from './testCompany.ts';
import { exampleCrewFlight } from './testFlightRequests.ts';
import { startTestGameServer } from './testGameServer.ts';

const gameServer = await startTestGameServer();
afterEach(() => gameServer.switches.clock({ reset: true }));

/**
 * Creates a company with a pilot in its one aircraft. `askTwice` sends a request, calls `meanwhile`, and sends the same request
 * again.
 */
const createCompany = async () => {
  let pilot = '';
  const company = await createTestCompany(gameServer, (context) => {
    pilot = addCaptainToAircraft(context, { dup_cards: 1 }).instance_id;
  });
  // `meanwhile` gets the data of the first answer, so it can act on what that answer created, such
  // as the session to cancel. The repeat goes through `ask`, because its result may be a refusal
  // whose status and code the test compares.
  const askTwice = async <Name extends ServerCallName>(
    name: Name,
    request: ServerRequest<Name>,
    meanwhile: (first: ServerReplyData<Name>) => Promise<unknown>,
  ) => {
    const id = randomUUID();
    await meanwhile(await company.call(name, request, id));
    return company.ask(name, request, id);
  };
  return { ...company, pilot, askTwice };
};

describe('the answer to a request that is sent again shows the present state of the company', () => {
  test('a repeated request is permanently refused if its aircraft has been sold in the meantime', async () => {
    const { call, change, askTwice, aircraft: aircraft_instance_id } = await createCompany();
    const ferry = { aircraft_instance_id, to_icao: 'RKPC', kind: 'FERRY' } as const;
    const again = await askTwice('POST /v1/operations/relocate', ferry, async () => {
      change(({ game }) => Object.assign(game.aircraft[0] ?? {}, { transit_to_icao: null }));
      await call('POST /v1/aircraft/sell', { instance_id: aircraft_instance_id });
    });
    expect(again).toMatchObject({ status: 409, refusal: 'AIRCRAFT_NOT_AVAILABLE' });
  });

  test("the answer to a repeated purchase shows the shop's present stock, not the earlier stock", async () => {
    const { call, askTwice } = await createCompany();
    const { items } = await call('GET /v1/shop', { icao: 'RKSI' });
    // Two units are bought, so the item with the largest stock is chosen. `toSorted` leaves the
    // fetched list as it was.
    const [many] = items.toSorted((a, b) => b.quantity - a.quantity);
    const wish = { icao: 'RKSI', item_id: many?.item_id ?? '' };
    const { data } = await askTwice('POST /v1/shop/buy', wish, () => call('POST /v1/shop/buy', wish));
    expect(data?.shop).toEqual({ icao: 'RKSI', ...(await call('GET /v1/shop', { icao: 'RKSI' })) });
    expect(data?.inventory).toMatchObject([{ quantity: 2 }]);
  });

  test("a repeated request doesn't bring back a dismissed employee or a cancelled mission", async () => {
    const { call, askTwice, aircraft, pilot: instance_id } = await createCompany();
    const start = { aircraft_instance_id: aircraft, candidate: exampleCrewFlight };
    const cancelled = await askTwice('POST /v1/ai-missions/start', start, ({ session }) =>
      call('POST /v1/ai-missions/cancel', session),
    );
    // If the record is gone by now, `presentSession` turns the ACTIVE of the first reply into
    // CANCELLED.
    expect(cancelled.data?.session.status).toBe('CANCELLED');

    const promotion = { instance_id, action: 'PROMOTE_WITH_CARD' } as const;
    const promoted = await askTwice('POST /v1/employees/enhance', promotion, () =>
      call('POST /v1/employees/fire', { instance_id }),
    );
    expect(promoted.data).toMatchObject({ employee: { contract_status: 'PENDING' }, enhance: { to_tier: 1 } });
  });
});
