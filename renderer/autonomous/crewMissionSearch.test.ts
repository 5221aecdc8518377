import { expect, test } from 'vitest';
import type { CrewMissionSearchAnswer, CrewMissionSearchCommand } from '../../bridge/v1/autonomous.ts';
import type { AiMissionCandidate, AiSearchPlan } from '../../rules/records/autonomousMissions.ts';
import { orderAiSearchAirports, resolveAiSearch } from './crewMissionSearch.ts';
import type { RunwayCheckResult } from './usableRunwaysInSimulator.ts';

const from = (departure: string, arrival = 'RKPC'): AiMissionCandidate => ({
  departure,
  arrival,
  missionType: 'PAX',
  aircraftCategory: 'Single',
  loadFactor: 0.9,
  variation: 1,
  durationOffsetMin: 0,
});
const fresh: AiSearchPlan = {
  version: 1,
  id: 's',
  origin: 'RKPU',
  context: '',
  phase: 'searching',
  rolls: {},
  candidate: null,
  retryAfterAt: null,
};

interface World {
  readonly plan?: Partial<AiSearchPlan>;
  readonly refusal?: string;
  /** The airports where the crew can find a mission. */
  readonly missions?: readonly string[];
  readonly runways?: Readonly<Record<string, RunwayCheckResult>>;
  /** The step at which the main process ends the search. */
  readonly endsAt?: CrewMissionSearchCommand['action'];
  /** After more than this number of steps, the player takes the aircraft. */
  readonly cancelledAfter?: number;
}

/** Runs a search, and returns its steps and its result as one string. */
const search = async ({ plan: given, refusal, missions = [], runways = {}, endsAt, cancelledAfter = 99 }: World) => {
  let plan: AiSearchPlan = { ...fresh, ...given };
  const done: string[] = [];
  const command = async (step: CrewMissionSearchCommand): Promise<CrewMissionSearchAnswer> => {
    if (step.action !== 'check') done.push(step.action === 'roll' ? `roll ${step.icao}` : step.action);
    if (refusal && step.action === 'begin') return { ok: false, plan, code: refusal };
    if (step.action === endsAt) return { ok: false, plan, code: 'AI_SEARCH_STALE' };
    if (step.action === 'select') plan = { ...plan, phase: 'candidate', candidate: step.candidate };
    const rolls = step.action === 'roll' ? { [step.icao]: missions.includes(step.icao) } : {};
    return { ok: true, plan: { ...plan, rolls } };
  };
  const found = await resolveAiSearch({
    command,
    cancelled: () => done.length > cancelledAfter,
    airports: async function* () {
      yield* ['RKTH', 'RKPK'];
    },
    generate: async (icao, accepts) => ((await accepts('RKPC')) ? from(icao) : null),
    verify: async (icao) => {
      done.push(`ask ${icao}`);
      return runways[icao] ?? 'unavailable';
    },
    ferry: async ({ candidate }) => void done.push(`ferry ${candidate.departure}`),
    onSearchWaiting: () => done.push('told to wait'),
  });
  return [...done, found && `fly ${found.candidate.departure}`].filter(Boolean).join(', ');
};

test.each<[string, World, string]>([
  [
    'finds a mission at the aircraft’s own airport',
    { missions: ['RKPU'] },
    'begin, roll RKPU, ask RKPC, ask RKPU, select, fly RKPU',
  ],
  [
    'finds a mission at an airport nearby, and has the aircraft ferried there first',
    { missions: ['RKPK'] },
    'begin, roll RKPU, roll RKTH, roll RKPK, ask RKPC, ask RKPK, select, ferry RKPK',
  ],
  [
    'leaves out airports without a runway in the simulator, and asks about each of them once',
    { missions: ['RKPU', 'RKTH'], runways: { RKPU: 'invalid' } },
    'begin, roll RKPU, ask RKPC, ask RKPU, roll RKTH, ask RKTH, select, ferry RKTH',
  ],
  ['waits when there is no mission anywhere', {}, 'begin, roll RKPU, roll RKTH, roll RKPK, wait, told to wait'],
  ['starts the chosen mission after the ferry flight', { plan: { phase: 'ready', candidate: from('RKTH') } }, 'begin, fly RKTH'],
  ['asks again for a ferry that hasn’t begun', { plan: { phase: 'candidate', candidate: from('RKTH') } }, 'begin, ferry RKTH'],
  ['stops when the main process has ended it', { missions: ['RKPU'], endsAt: 'check' }, 'begin'],
  ['stops when the player takes the aircraft', { missions: ['RKPU'], cancelledAfter: 2 }, 'begin, roll RKPU, ask RKPC'],
  ['does nothing while it has to wait', { refusal: 'AI_SEARCH_WAITING' }, 'begin'],
  ['is cancelled when the aircraft is at another airport', { refusal: 'AI_SEARCH_LOCATION_CHANGED' }, 'begin, cancel'],
])(
  'a hired crew searches for a mission, first at its own airport and then at others nearby (the search %s)',
  async (_, world, expected) => {
    expect(await search(world)).toBe(expected);
  },
);

test('a crew’s search for a mission checks the airports from near to far, and each airport only once', () => {
  const at = (icao: string, lon: number) => ({ icao, lat: 0, lon });
  const airports = [at('FAR', 9), at('B', -1), at('A', 1), at('HERE', 0), at('B', -1), at('NO', 0.5), at('GONE', Number.NaN)];
  expect(orderAiSearchAirports(at('HERE', 0), airports, ({ icao }) => icao !== 'NO')).toEqual(['A', 'B', 'FAR']);
});
