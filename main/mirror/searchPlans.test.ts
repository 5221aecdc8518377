import { expect, test } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionCandidate, AiSearchPlan } from '../../rules/records/autonomous.ts';
import { createPlayedSave } from '../shell/testPlayedSave.ts';
import { insertMirrorRow } from './mirrorRows.ts';
import { aiSearchContext, readAiSearch, reconcileAiSearchPlans, writeAiSearch } from './searchPlans.ts';

const candidate: AiMissionCandidate = {
  departure: 'RKPC',
  arrival: 'RKSI',
  missionType: 'PAX',
  aircraftCategory: 'Single',
  loadFactor: 1,
  variation: 1,
  durationOffsetMin: 0,
};
const toHub = { phase: 'hub_move', hubDestination: 'RKSI' } as const;
const ferry = { phase: 'ferry', candidate } as const;

test.each<[string, Partial<AiSearchPlan>, Partial<OwnedAircraftRow>, AiSearchPlan['phase'] | null, string]>([
  ['a ferry has brought the crew to its mission', ferry, { parked_icao: 'RKPC' }, 'ready', 'IDLE'],
  ['the ferry is under way', ferry, { transit_to_icao: 'RKPC' }, 'ferry', 'AWAITING_APPROVAL'],
  ['somebody else sits in it now', { ...ferry, context: 'another crew' }, { parked_icao: 'RKPC' }, 'ferry', 'AWAITING_APPROVAL'],
  ['it came home', toHub, { ai_status: 'IDLE' }, null, 'AWAITING_APPROVAL'],
  ['it is on its way home', toHub, { ai_status: 'TRANSIT', transit_to_icao: 'RKSI' }, null, 'TRANSIT'],
  ['it never left for home', toHub, { parked_icao: 'RKPC' }, 'waiting', 'AWAITING_APPROVAL'],
  ['nobody knows yet', toHub, { parked_icao: 'RKPC', server_instance_id: 'asked' }, 'hub_move', 'AWAITING_APPROVAL'],
])('%s', (_, changes, aircraft, phase, ai_status) => {
  const { gameState: db, read } = createPlayedSave();
  const parked = { id: 1, aircraft_id: 'SP002', status: '대기중', ai_status: 'AWAITING_APPROVAL', parked_icao: 'RKSI' } as const;
  insertMirrorRow(db, 'owned_aircraft', { ...parked, ...aircraft });
  const plan: AiSearchPlan = {
    version: 1,
    id: 's',
    origin: 'RKSI',
    context: aiSearchContext(db, 1),
    rolls: {},
    retryAfterAt: null,
    phase: 'searching',
    ...changes,
  };
  writeAiSearch(db, 1, plan);
  reconcileAiSearchPlans(db, ({ server_instance_id }) => server_instance_id === 'asked');
  expect(readAiSearch(db, 1)?.phase ?? null).toBe(phase);
  expect(read('SELECT ai_status FROM owned_aircraft')).toEqual([{ ai_status }]);
});
