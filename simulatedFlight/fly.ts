/** `npm run fly -- RKSI RKPC`: tells the running backend what to fly. */
import { parseArgs } from 'node:util';
import type { LandingGrade } from '../rules/records/mission.ts';
import { fetchFlightStatus, findBackendAddress, startFlight } from './startFlight.ts';

const usage = `npm run fly -- FROM TO [--aircraft C172] [--landing Good] [--rate 8]`;

const notRunning = 'The game is not running: start it first with npm start.';

const texts: Readonly<Record<string, string>> = {
  AIRPORT_NOT_FOUND: 'No airport has this code.',
  AIRCRAFT_NOT_FOUND: 'No aircraft has this name. Ids such as SP002 work too.',
  INVALID_LANDING: 'The landing must be Excellent, Good, Firm, Hard, Severe, Structural or Crash.',
  INVALID_SIMRATE: 'The rate must be a number above 0, up to 1000.',
  BACKEND_NOT_RUNNING: notRunning,
  // Another user of this computer now runs the game at the stored address, so the player's own game isn't running.
  UNKNOWN_SENDER: notRunning,
};

const text = { type: 'string' } as const;

const fly = async (): Promise<string> => {
  const { positionals, values } = parseArgs({ allowPositionals: true, options: { aircraft: text, landing: text, rate: text } });
  const [from, to] = positionals;
  const address = findBackendAddress();
  if (!address) throw new Error('BACKEND_NOT_RUNNING');
  if (!from || !to) {
    await fetchFlightStatus(address);
    return `${usage}\nor choose a flight at ${address}`;
  }
  const { aircraft, landing, rate } = values;
  // These values are sent as typed, because the backend checks them.
  const request = {
    from,
    to,
    aircraft,
    landing: landing as LandingGrade | undefined,
    // A rate that isn't a number becomes 0, which the backend refuses. JSON would turn `NaN` into `null`, and the flight would
    // run at the usual rate.
    simRate: rate === undefined ? undefined : Number(rate) || 0,
  };
  const { report } = await startFlight(request, address);
  const { flight } = await report();
  if (!flight) throw new Error('BACKEND_NOT_RUNNING');
  return `Your ${flight.title} is parked at ${flight.from} and will leave for ${flight.to}: ${address}`;
};

/**
 * Returns the text that explains an error. If the answer is unknown, another program uses the game's address, so the game isn't
 * running.
 */
const explain = (code: unknown, message: string): string =>
  texts[message] ?? (/^[A-Z_]+$/.test(message) || String(code).startsWith('ERR_PARSE_ARGS') ? message : notRunning);

try {
  console.log(await fly());
} catch (error) {
  const { code, message } = Object(error);
  console.error(explain(code, message));
  process.exitCode = 1;
}
