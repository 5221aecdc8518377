/** `npm run fly -- RKSI RKPC`: tells the running backend what to fly. */
import { parseArgs } from 'node:util';
import type { LandingGrade } from '../rules/records/mission.ts';
import { findBackend, startFlight } from './startFlight.ts';

const usage = `npm run fly -- FROM TO [--aircraft C172] [--landing Good] [--rate 8]`;

const texts: Readonly<Record<string, string>> = {
  AIRPORT_NOT_FOUND: 'No airport has this code.',
  AIRCRAFT_NOT_FOUND: 'No aircraft has this name. Ids such as SP002 work too.',
  INVALID_LANDING: 'A landing is Excellent, Good, Firm, Hard, Severe, Structural or Crash.',
  INVALID_SIMRATE: 'The rate is a number above 0, up to 1000.',
};

const text = { type: 'string' } as const;

const fly = async (): Promise<string> => {
  const { positionals, values } = parseArgs({ allowPositionals: true, options: { aircraft: text, landing: text, rate: text } });
  const [from, to] = positionals;
  const address = findBackend();
  if (!address) throw new Error('Nothing to fly with: start the game first, with npm start.');
  if (!from || !to) return `${usage}\nor choose on ${address}`;
  const { aircraft, landing, rate } = values;
  // The backend checks what was typed.
  const request = {
    from,
    to,
    aircraft,
    landing: landing as LandingGrade | undefined,
    simRate: rate === undefined ? undefined : Number(rate),
  };
  const { report } = await startFlight(request, address);
  const { flight } = await report();
  return `A ${flight?.title} stands at ${flight?.from} and leaves for ${flight?.to}: ${address}`;
};

try {
  console.log(await fly());
} catch (error) {
  const { message } = Object(error);
  console.error(
    error instanceof TypeError ? 'The backend does not answer: start the game, with npm start.' : (texts[message] ?? message),
  );
  process.exitCode = 1;
}
