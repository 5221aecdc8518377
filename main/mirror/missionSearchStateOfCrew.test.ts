/*
 * Checks that a stored plan and its aircraft's `ai_status` change together when
 * `reconcileAiSearchPlans` runs. Each case overrides parts of a default plan and of an aircraft
 * parked at RKSI, stores both, reconciles once and reads both back. An expected phase of null
 * means that the plan is gone.
 */
import { expect, test } from 'vitest';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionCandidate, AiSearchPlan } from '../../rules/records/autonomousMissions.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { insertMirrorRow } from './mirrorRows.ts';
import { aiSearchContext, readAiSearch, reconcileAiSearchPlans, writeAiSearch } from './missionSearchStateOfCrew.ts';

const candidate: AiMissionCandidate = {
  departure: 'RKPC',
  arrival: 'RKSI',
  missionType: 'PAX',
  aircraftCategory: 'Single',
  loadFactor: 1,
  variation: 1,
  durationOffsetMin: 0,
};
/**
 * The hub is also where the aircraft is parked by default, so a case that doesn't override
 * `parked_icao` counts as arrived.
 */
const toHub = { phase: 'hub_move', hubDestination: 'RKSI' } as const;
/**
 * The mission starts at RKPC while the plan's origin is RKSI. They must differ, or the crew
 * wouldn't become ready on arrival.
 */
const ferry = { phase: 'ferry', candidate } as const;

test.each<[string, Partial<AiSearchPlan>, Partial<OwnedAircraftRow>, AiSearchPlan['phase'] | null, string]>([
  ['after the ferry to its mission, the crew is ready', ferry, { parked_icao: 'RKPC' }, 'ready', 'IDLE'],
  ['the plan stays while the ferry is under way', ferry, { transit_to_icao: 'RKPC' }, 'ferry', 'AWAITING_APPROVAL'],
  [
    "after the ferry, a crew that has changed isn't ready",
    { ...ferry, context: 'another crew' },
    { parked_icao: 'RKPC' },
    'ferry',
    'AWAITING_APPROVAL',
  ],
  ['the plan ends when the aircraft has returned to the hub', toHub, { ai_status: 'IDLE' }, null, 'AWAITING_APPROVAL'],
  [
    'the plan ends when the aircraft is on its way to the hub',
    toHub,
    { ai_status: 'TRANSIT', transit_to_icao: 'RKSI' },
    null,
    'TRANSIT',
  ],
  ['the crew waits when the aircraft has never left for the hub', toHub, { parked_icao: 'RKPC' }, 'waiting', 'AWAITING_APPROVAL'],
  [
    'the plan stays while the return to the hub is unanswered',
    toHub,
    { parked_icao: 'RKPC', server_instance_id: 'asked' },
    'hub_move',
    'AWAITING_APPROVAL',
  ],
])(
  "a hired crew's plan for its next mission is updated when its aircraft moves: %s",
  (_, changes, aircraft, phase, ai_status) => {
    const { gameState: db, read } = createSaveWithSimulatedPage();
    const parked = {
      id: 1,
      aircraft_id: 'SP002',
      status: '대기중',
      ai_status: 'AWAITING_APPROVAL',
      parked_icao: 'RKSI',
    } as const;
    insertMirrorRow(db, 'owned_aircraft', { ...parked, ...aircraft });
    // Built after the aircraft is inserted, because the context contains columns of that row.
    // Computed earlier, it would no longer match at the reconciliation.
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
    // Only the aircraft with the server id 'asked' has an open request. Without one, the plan goes
    // from 'hub_move' to 'waiting'.
    reconcileAiSearchPlans(db, ({ server_instance_id }) => server_instance_id === 'asked');
    expect(readAiSearch(db, 1)?.phase ?? null).toBe(phase);
    expect(read('SELECT ai_status FROM owned_aircraft')).toEqual([{ ai_status }]);
  },
);
