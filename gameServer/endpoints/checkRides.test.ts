import { expect, test } from 'vitest';
import { distanceNm, haversineNm } from '../../rules/flight/greatCircle.ts';
import { refuseIfMissing } from '../refusals.ts';
import { createTestCompany } from '../testCompany.ts';
import { acceptOffer } from '../testFlightRequests.ts';
import { startTestGameServer } from '../testGameServer.ts';

const gameServer = await startTestGameServer();

test('the player pays for a check ride only once, and gets the new pilot rating after the flight', async () => {
  const { call, ask, change } = await createTestCompany(gameServer, ({ game }) => {
    game.economy.level = 10;
  });
  const next = { rating_index: 1 };
  expect((await ask('POST /v1/missions/check-ride/offer', next)).refusal).toBe('FEE_NOT_PAID');
  expect(await call('POST /v1/operations/check-ride/pay', next)).toMatchObject({
    check_ride: { fee: 5000, already_paid: false },
    economy: { balance: 995_000 },
  });
  expect(await call('POST /v1/operations/check-ride/pay', next)).toMatchObject({
    check_ride: { already_paid: true },
    economy: { balance: 995_000 },
  });

  const [{ offer }, spare] = [
    await call('POST /v1/missions/check-ride/offer', next),
    await call('POST /v1/missions/check-ride/offer', next),
  ];
  const [hub, arrival] = change(({ reference }) =>
    [offer.dep.icao, offer.arr.icao].map((icao) => refuseIfMissing(reference.airports.getByIcao(icao))),
  );
  const distance = hub && arrival ? haversineNm(hub.lat, hub.lon, arrival.lat, arrival.lon) : 0;
  expect(hub?.icao).toBe('RKSI');
  expect(distance).toBeGreaterThanOrEqual(50);
  expect(distance).toBeLessThanOrEqual(150);

  const grant = (offer_token: string) => ask('POST /v1/operations/check-ride/grant', { offer_token, flight_seconds: 7200 });
  const { data } = await grant(offer.token);
  expect(data).toMatchObject({ pilot_rating_index: 1, special_granted: 2, economy: { special_currency: 12 } });
  expect(data?.movement?.user?.current_airport_icao).toBe(offer.arr.icao);
  expect((await grant(offer.token)).data).toMatchObject({
    special_granted: 2,
    movement: null,
    economy: { special_currency: 12 },
  });
  expect((await grant(spare.offer.token)).refusal).toBe('RATING_NOT_NEXT');
});

test.each([
  ['that they already have', 0, 'RATING_NOT_NEXT'],
  ['that is two ranks above their own', 2, 'RATING_NOT_NEXT'],
  ["that doesn't exist", 5, 'UNKNOWN_RATING'],
  ['for which their level is too low', 1, 'REQUIREMENT_NOT_MET'],
])("the player can't buy a check ride for a pilot rating %s", async (_, rating_index, code) => {
  const { ask } = await createTestCompany(gameServer);
  expect((await ask('POST /v1/operations/check-ride/pay', { rating_index })).refusal).toBe(code);
});

test('the player gets no pilot rating for an ordinary mission', async () => {
  const player = await createTestCompany(gameServer);
  const offer_token = await acceptOffer(player, player.aircraft);
  const grant = await player.ask('POST /v1/operations/check-ride/grant', { offer_token, flight_seconds: 0 });
  expect(grant.refusal).toBe('INVALID_OFFER');
});

test.each([
  ['an Alaskan island', 'PASY', 600],
  ['Easter Island', 'SCIP', 2000],
  ['the South Pole', 'NZSP', 800],
  ['an atoll near the date line', 'NGTA', 1200],
])('a check ride from %s leads to one of the next airports with a long runway', async (_, icao, farthest) => {
  const { call, change } = await createTestCompany(gameServer, ({ game }) => {
    game.company.pilot_rating_index = 3;
    game.company.hub = { icao };
    game.paidCheckRides.push(4);
  });
  const { offer } = await call('POST /v1/missions/check-ride/offer', { rating_index: 4 });
  const [hub, arrival] = change(({ reference }) => [icao, offer.arr.icao].map((code) => reference.airports.getByIcao(code)));
  expect(arrival?.runways[0]?.length_ft).toBeGreaterThanOrEqual(8000);
  expect(hub && arrival && distanceNm(hub, arrival)).toBeLessThanOrEqual(farthest);
});

test('from a hub with a short runway, a check ride begins at an airport nearby where the aircraft can take off', async () => {
  const { call, change } = await createTestCompany(gameServer, ({ game }) => {
    game.company.pilot_rating_index = 2;
    game.company.hub = { icao: 'RK6D' };
    game.paidCheckRides.push(3);
  });
  const { offer } = await call('POST /v1/missions/check-ride/offer', { rating_index: 3 });
  const [hub, departure] = change(({ reference }) => ['RK6D', offer.dep.icao].map((code) => reference.airports.getByIcao(code)));
  expect(departure?.runways[0]?.length_ft).toBeGreaterThan(4300);
  expect(hub && departure && distanceNm(hub, departure)).toBeLessThanOrEqual(30);
});
