/**
 * Answers requests that would otherwise go to outside services: for the weather, the time, flight plans and maps. All these
 * services share the game server's address, which works because no two of them use the same path.
 */
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import { msfsAirportCode } from '../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { ServerClock } from './clockAndRandomNumbers.ts';
import { createFlightPlan } from './flightPlans.ts';
import type { MapServer } from './maps/mapServer.ts';
import { createJsonResponse, type IncomingRequest, type OutgoingResponse } from './transport/httpRequestAndResponse.ts';
import { formatStationReportFile, metarOf } from './weather/report.ts';

interface OutsideServiceOptions {
  readonly reference: ReferenceQueries;
  /**
   * The game server's clock. With another clock, the weather shown here wouldn't be the weather that decides the pay for flights.
   */
  readonly clock: ServerClock;
  readonly maps: Pick<MapServer, 'answer'>;
}

const plainText = (body: string, status = 200): OutgoingResponse => ({
  status,
  headers: { 'content-type': 'text/plain; charset=utf-8' },
  body,
});

export const createSimulatedOutsideServices = ({ reference, clock, maps }: OutsideServiceOptions) => {
  /** Finds an airport only by the code that the simulator uses for it. */
  const findStation = (code: string) => {
    const airport = reference.airports.getByIcao(code);
    return airport && msfsAirportCode(airport.icao) === code ? airport : null;
  };

  const services: Readonly<Record<string, (incoming: IncomingRequest) => OutgoingResponse>> = {
    '/api/data/metar': ({ query }) => {
      const codes = (query.get('ids') ?? '').split(',');
      const stations = codes.flatMap((code) => findStation(code) ?? []);
      return plainText(stations.map((station) => `METAR ${metarOf(station, clock.now())}\n`).join(''));
    },
    '/api/xml.fetcher.php': ({ query }) => {
      const plan = createFlightPlan(reference, query.get('userid') ?? '');
      return createJsonResponse(plan ?? {}, plan ? 200 : 400);
    },
    // Returns the real time even when a test has moved the server's clock, because the player's own clock hasn't moved.
    '/api/timezone/Etc/UTC': () => createJsonResponse({ utc_datetime: new Date().toISOString().replace('Z', '+00:00') }),
    '/cdn-cgi/trace': () => plainText(`h=localhost\nts=${(Date.now() / 1000).toFixed(3)}\n`),
  };

  /** Answers a request to one of the outside services. Returns null for a request to the game server itself. */
  return (incoming: IncomingRequest): OutgoingResponse | Promise<OutgoingResponse> | null => {
    const { method, path } = incoming;
    if (method !== 'GET') return null;
    const service = Object.hasOwn(services, path) ? services[path] : undefined;
    if (service) return service(incoming);
    const code = /^\/data\/observations\/metar\/stations\/(\w+)\.TXT$/.exec(path)?.[1];
    if (code === undefined) return maps.answer(incoming);
    const station = findStation(code);
    return station ? plainText(formatStationReportFile(station, clock.now())) : plainText('Not found', 404);
  };
};
