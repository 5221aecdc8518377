/**
 * What the program asks of others than the game server: the weather, the time, flight plans and maps. Whoever starts it lets the
 * addresses of those services lead here; their paths never meet.
 */
import type { Reference } from '../reference/reference.ts';
import { msfsAirportCode } from '../rules/airports/airportCode.ts';
import type { ServerClock } from './clock.ts';
import { planFlightFor } from './flightPlans.ts';
import type { Maps } from './maps/maps.ts';
import { type Incoming, json, type Outgoing } from './transport/message.ts';
import { metarOf, stationFile } from './weather/report.ts';

interface OutsideServiceOptions {
  readonly reference: Reference;
  /** Of the game server, so that it pays for the weather that was shown. */
  readonly clock: ServerClock;
  readonly maps: Pick<Maps, 'answer'>;
}

const plainText = (body: string, status = 200): Outgoing => ({
  status,
  headers: { 'content-type': 'text/plain; charset=utf-8' },
  body,
});

export const createOutsideServices = ({ reference, clock, maps }: OutsideServiceOptions) => {
  /** Under the simulator's code, which nobody writes otherwise. */
  const findStation = (code: string) => {
    const airport = reference.airports.getByIcao(code);
    return airport && msfsAirportCode(airport.icao) === code ? airport : null;
  };

  const services: Readonly<Record<string, (incoming: Incoming) => Outgoing>> = {
    '/api/data/metar': ({ query }) => {
      const codes = (query.get('ids') ?? '').split(',');
      const stations = codes.flatMap((code) => findStation(code) ?? []);
      return plainText(stations.map((station) => `METAR ${metarOf(station, clock.now())}\n`).join(''));
    },
    '/api/xml.fetcher.php': ({ query }) => json(planFlightFor(reference, query.get('userid') ?? '') ?? {}),
    // The real time: the player's own clock stays when a test moves the server's.
    '/api/timezone/Etc/UTC': () => json({ utc_datetime: new Date().toISOString().replace('Z', '+00:00') }),
    '/cdn-cgi/trace': () => plainText(`h=localhost\nts=${(Date.now() / 1000).toFixed(3)}\n`),
  };

  /** Null for what is asked of the game server. */
  return (incoming: Incoming): Outgoing | Promise<Outgoing> | null => {
    const { method, path } = incoming;
    if (method !== 'GET') return null;
    const service = Object.hasOwn(services, path) ? services[path] : undefined;
    if (service) return service(incoming);
    const code = /^\/data\/observations\/metar\/stations\/(\w+)\.TXT$/.exec(path)?.[1];
    if (code === undefined) return maps.answer(incoming);
    const station = findStation(code);
    return station ? plainText(stationFile(station, clock.now())) : plainText('Not found', 404);
  };
};
