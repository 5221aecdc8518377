import { expect, test } from 'vitest';
import type { ActiveMission } from '../records/mission.ts';
import type { ServerSettlement, StoredMissionProgress } from '../records/missionProgress.ts';
import { type FlightEvent, type FlightRecord, flightStageOf, type flightStages, mayEndFlight } from './flightStage.ts';

const mission = { id: 'm', token: 't' } as ActiveMission;
const settlement = { net_earned: 1 } as ServerSettlement;
const flight = (progress: FlightRecord['progress'], changed: Partial<ActiveMission> = {}): FlightRecord => ({
  mission: { ...mission, ...changed },
  phase: 'APPROACHING_ARRIVAL',
  progress,
});
const landed = { landingDetection: { touchdownValid: true } };
const stopped = { ...landed, postArrivalGraceGranted: true };
const asked = { settlementPrep: { requested: true } };
const priced = { settlementPrep: { requested: true, ready: true, settlement } };
const report = { at: 1, grade: 'Good', landing: {}, timing: {} } as const;
const crashed = { landingDetection: { crashDetected: true } };

test.each<[string, FlightRecord, (typeof flightStages)[number]]>([
  ['nothing is known of it', flight(null), 'FLYING'],
  ['it has touched the ground somewhere', flight(landed), 'FLYING'],
  ['its price is asked for', flight({ ...landed, ...asked }), 'LANDED'],
  ['it stands at the arrival', flight(stopped), 'STOPPED'],
  ['it has flown on since its price was asked for', flight({ ...asked, postArrivalGraceGranted: true }), 'STOPPED'],
  ['it stands at the stop of a round trip', flight(stopped, { isRoundTrip: true }), 'FLYING'],
  ['it is back from there', flight(stopped, { isRoundTrip: true, leg: 2 }), 'STOPPED'],
  ['it stood there unseen', flight({ postArrivalGraceGranted: true }), 'FLYING'],
  ['it has failed, and waits at its departure', { ...flight(stopped), phase: 'IDLE' }, 'FLYING'],
  ['it has a price', flight(priced), 'PRICED'],
  ['the price came before the crash', flight({ ...priced, ...crashed }), 'PRICED'],
  ['it has crashed', flight({ ...asked, ...crashed, report }), 'FLYING'],
  ['it is reported', flight({ ...priced, report }), 'REPORTED'],
  ['a check ride is reported', flight({ ...stopped, report }, { isCheckRide: true }), 'REPORTED'],
  ['it is paid', flight({ settlementPrep: { ...priced.settlementPrep, isPaid: true }, report }), 'PAID'],
  ['the player has seen the result', { ...flight(null), phase: 'COMPLETED' }, 'PAID'],
])('how far a flight is when %s', (_, known, stage) => {
  expect(flightStageOf(known)).toBe(stage);
});

const steps: readonly StoredMissionProgress[] = [
  {},
  { ...landed, ...asked },
  { ...stopped, ...asked },
  { ...stopped, ...priced },
  { ...stopped, ...priced, report },
];

test.each<[FlightEvent, ordinary: number, contract: number, checkRide: number]>([
  ['crash', 2, 2, 2],
  ['jump', 1, 1, 2],
  ['noSimulator', 1, 0, 2],
  ['tooManyG', 0, 0, 2],
  ['givenUp', 3, 4, 4],
  ['shutdown', 5, 5, 2],
])('%s ends an ordinary flight, a contract and a check ride only in their first %i, %i and %i steps', (event, ...counts) => {
  const kinds = [{}, { isCompetitive: true }, { isCheckRide: true }];
  const ending = kinds.map((kind) => steps.filter((step) => mayEndFlight(event, flight(step, kind))).length);
  expect(ending).toEqual(counts);
  expect(mayEndFlight(event, { mission: null, phase: 'IDLE', progress: null })).toBe(false);
});
