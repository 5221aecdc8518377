import { expect, test } from 'vitest';
import type { ActiveMission } from '../records/mission.ts';
import type { ServerSettlement, StoredMissionProgress } from '../records/missionProgress.ts';
import {
  type CurrentFlightState,
  canEventEndFlight,
  type FlightEndCause,
  flightStageOf,
  type flightStages,
} from './flightStage.ts';

const mission = { id: 'm', token: 't' } as ActiveMission;
const settlement = { net_earned: 1 } as ServerSettlement;
const flight = (progress: CurrentFlightState['progress'], changed: Partial<ActiveMission> = {}): CurrentFlightState => ({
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

test.each<[string, CurrentFlightState, (typeof flightStages)[number]]>([
  ['only its mission is stored', flight(null), 'FLYING'],
  ['the aircraft has touched the ground somewhere', flight(landed), 'FLYING'],
  ['the server has been asked for the price', flight({ ...landed, ...asked }), 'LANDED'],
  ['the aircraft has stopped at the destination', flight(stopped), 'STOPPED'],
  [
    'the aircraft has flown on since the server was asked for the price',
    flight({ ...asked, postArrivalGraceGranted: true }),
    'STOPPED',
  ],
  ['the aircraft has stopped at the stopover of a round trip', flight(stopped, { isRoundTrip: true }), 'FLYING'],
  ['the aircraft has stopped at the end of a round trip', flight(stopped, { isRoundTrip: true, leg: 2 }), 'STOPPED'],
  [
    'the aircraft has stopped at the destination without a landing that counts',
    flight({ postArrivalGraceGranted: true }),
    'FLYING',
  ],
  ['the flight has failed, and can begin again', { ...flight(stopped), phase: 'IDLE' }, 'FLYING'],
  ['the server has priced the flight', flight(priced), 'PRICED'],
  ['the aircraft has crashed after the flight was priced', flight({ ...priced, ...crashed }), 'PRICED'],
  ['the aircraft has crashed before the flight was priced', flight({ ...asked, ...crashed, report }), 'FLYING'],
  ['the player has reported the flight', flight({ ...priced, report }), 'REPORTED'],
  ['the player has reported a check ride', flight({ ...stopped, report }, { isCheckRide: true }), 'REPORTED'],
  ['the flight has been paid', flight({ settlementPrep: { ...priced.settlementPrep, isPaid: true }, report }), 'PAID'],
  ['the player has seen the result', { ...flight(null), phase: 'COMPLETED' }, 'PAID'],
])('the stored data show which stage a flight has reached: %s', (_, known, stage) => {
  expect(flightStageOf(known)).toBe(stage);
});

const steps: readonly StoredMissionProgress[] = [
  {},
  { ...landed, ...asked },
  { ...stopped, ...asked },
  { ...stopped, ...priced },
  { ...stopped, ...priced, report },
];

test.each<[FlightEndCause, ordinary: number, contract: number, checkRide: number]>([
  ['crash', 2, 2, 2],
  ['jump', 1, 1, 2],
  ['noSimulator', 1, 0, 2],
  ['tooManyG', 0, 0, 2],
  ['givenUp', 3, 4, 4],
  ['shutdown', 5, 5, 2],
])(
  'some events can end a flight only in its early stages (event: %s, number of stages in which this event can end the flight: %i for an ordinary mission, %i for a contract, %i for a check ride)',
  (event, ...counts) => {
    const kinds = [{}, { isCompetitive: true }, { isCheckRide: true }];
    const ending = kinds.map((kind) => steps.filter((step) => canEventEndFlight(event, flight(step, kind))).length);
    expect(ending).toEqual(counts);
    expect(canEventEndFlight(event, { mission: null, phase: 'IDLE', progress: null })).toBe(false);
  },
);
