/** Answers the HTTP requests with which players and tests choose a flight: with a page, or in JSON. */
import { readFileSync } from 'node:fs';
import type { IncomingMessage, RequestListener } from 'node:http';
import { createRequire } from 'node:module';
import path from 'node:path';
import { feature } from 'topojson-client';
import type { GeometryCollection, Topology } from 'topojson-specification';
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import { landingGrades } from '../rules/records/mission.ts';
import { createSimulatedFlight, readSimulatorCommand } from './requestsForSimulatedFlight.ts';
import type { Simulator } from './simulator.ts';

const readText = async (request: IncomingMessage): Promise<string> => {
  const pieces: Buffer[] = [];
  for await (const piece of request) pieces.push(piece);
  return Buffer.concat(pieces).toString();
};

/** Returns the outlines of all land, as lists of longitude and latitude. */
const readLand = () => {
  const file = createRequire(import.meta.url).resolve('world-atlas/land-50m.json');
  const atlas: Topology<{ readonly land: GeometryCollection }> = JSON.parse(readFileSync(file, 'utf8'));
  return feature(atlas, atlas.objects.land).features.flatMap(({ geometry }) =>
    geometry.type === 'MultiPolygon' ? geometry.coordinates.flat() : [],
  );
};

export const createFlightRequestHandler = (
  reference: ReferenceQueries,
  simulator: Simulator,
  isPlayer: (request: IncomingMessage) => boolean,
): RequestListener => {
  const routes: Readonly<Record<string, (body: string) => unknown>> = {
    'GET /flight': () => simulator.report(),
    'POST /flight': (body) => {
      simulator.load(createSimulatedFlight(reference, JSON.parse(body)));
      return simulator.report();
    },
    'POST /order': (body) => {
      simulator.obey(readSimulatorCommand(JSON.parse(body)));
      return simulator.report();
    },
  };

  return async (request, response) => {
    const answer = (status: number, body: unknown) =>
      response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));
    // The page and its lists of aircraft and landings need no key, because they tell nothing about the player.
    if (request.method === 'GET' && request.url === '/') {
      const page = readFileSync(path.join(import.meta.dirname, 'page.html'));
      return response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(page);
    }
    if (request.method === 'GET' && request.url === '/choices') {
      return answer(200, { aircraft: reference.aircraft.getAll(), landings: landingGrades, outlines: readLand() });
    }
    if (!isPlayer(request)) return answer(403, { code: 'UNKNOWN_SENDER' });
    const route = routes[`${request.method} ${request.url}`];
    if (!route) return answer(404, { code: 'NOT_FOUND' });
    try {
      return answer(200, route(await readText(request)));
    } catch (error) {
      return answer(400, { code: error instanceof SyntaxError ? 'INVALID_JSON' : error instanceof Error && error.message });
    }
  };
};
