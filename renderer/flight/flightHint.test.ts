import { expect, test } from 'vitest';
import type { FlightStage } from '../../rules/flight/flightStage.ts';
import { startFlightValidationCheckpoint } from '../../rules/flight/resumableFlightValidation.ts';
import { exampleTelemetry } from '../../rules/flight/testTelemetry.ts';
import type { Airport } from '../../rules/records/airports.ts';
import { type ActiveMission, type MissionPhase, missionPhases } from '../../rules/records/mission.ts';
import type { ReceivedFlightData } from '../../rules/records/simulatorMessages.ts';
import { createEmptyMissionProgress } from '../state/missionProgress.ts';
import type { MissionState } from '../state/missionStoreTypes.ts';
import type { PlayerState } from '../state/playerStoreTypes.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';
import type { FlightHint } from './flightHint.ts';
import type { UnsavedFlightState } from './unsavedFlightState.ts';

await loadPage(null);
const { findFlightHint } = await import('./flightHint.ts');
const { useUnsavedFlightState } = await import('./unsavedFlightState.ts');
const { formatFlightHint } = await import('./useFlightHint.ts');

/** The destination is one degree of latitude from the departure airport, which is 60 nautical miles. */
const departure = { lat: 10, lon: 0 };
const arrival = { lat: 11, lon: 0 };
const onTheWay = { lat: 10.5, lon: 0 };
const place = (at: typeof departure) => castPartialObject<Airport>({ ...at, type: 'large_airport' });

interface Change {
  readonly mission?: Partial<ActiveMission>;
  readonly flight?: Partial<MissionState>;
  readonly screen?: Partial<UnsavedFlightState>;
  readonly aircraft?: Partial<PlayerState['aircraft'][number]> | null;
  readonly player?: string;
  readonly at?: typeof departure;
  readonly sample?: Partial<ReceivedFlightData> | null;
}

const flies = { onGround: false, groundSpeed: 120 };
const wrong: Change = { screen: { isAircraftMismatch: true } };
const claimed = {
  isCompetitive: true,
  competitiveStartedAt: null,
  competitiveClaimedAircraftInstanceId: 'plane',
  competitiveDepartureDeadlineAt: '2026-01-01T12:30:00Z',
};
const flownFrom = (position: typeof departure, totalFlownNm: number) => ({
  flightValidation: {
    ...startFlightValidationCheckpoint({ position, at: 0 }),
    lastNormalPosition: arrival,
    totalFlownNm,
  },
});

const prep = createEmptyMissionProgress().settlementPrep;
const landing = { ...createEmptyMissionProgress().landingDetection, touchdownValid: true };
const hasStopped = { ...createEmptyMissionProgress().aiProgressGate, postArrivalGraceGranted: true };
const settlement = castPartialObject<NonNullable<typeof prep.settlement>>({ net_earned: 1 });
const priced = { ...prep, requested: true, ready: true, settlement };
const passed = {
  mission: { isCheckRide: true },
  flight: { settlementPrep: { ...prep, requested: true }, aiProgressGate: hasStopped },
};

type Case = readonly [state: string, change: Change, textKey: string | null];

/** The test cases, grouped by the flight's phase or, after the landing, by its stage. */
const cases: Readonly<Record<MissionPhase | Exclude<FlightStage, 'FLYING'>, readonly Case[]>> = {
  IDLE: [
    ['stands at its departure airport', {}, null],
    ['the simulator doesn’t show', { sample: null }, null],
    ['is a contract and stands at its departure airport', { mission: claimed }, null],
    ['is a contract whose player is elsewhere', { mission: claimed, player: 'ELSE' }, 'mas_next_travel'],
    ['is a contract whose aircraft is elsewhere', { mission: claimed, aircraft: { parked_icao: 'ELSE' } }, 'mas_next_fetch'],
    ['is a contract whose aircraft is on its way', { mission: claimed, aircraft: { ai_status: 'TRANSIT' } }, 'mas_next_wait'],
    ['is a contract whose aircraft is in maintenance', { mission: claimed, aircraft: { status: '정비중' } }, 'mas_next_workshop'],
    ['is a contract whose aircraft is worn out', { mission: claimed, aircraft: { ai_status: 'GROUNDED' } }, 'mas_next_useless'],
    ['is a contract whose aircraft is gone', { mission: claimed, aircraft: null }, 'mas_next_useless'],
    ['was accepted after the take-off', { sample: flies }, 'mas_next_begin'],
    ['stands at another airport', { at: arrival }, 'mas_next_park'],
    ['is still rolling', { sample: { groundSpeed: 20 } }, 'mas_next_park'],
    ['is moved in slew mode', { sample: { isSlewActive: true } }, 'mas_next_park'],
    ['has the wrong aircraft', wrong, 'mas_next_misfit'],
    ['is refused by the server', { screen: { departureError: { textKey: 'mkt_lease_expired' } } }, 'mkt_lease_expired'],
  ],
  AT_DEPARTURE: [
    ['rolls to the runway', { sample: { groundSpeed: 20 } }, null],
    ['took off without the game seeing it', { sample: flies, at: onTheWay }, 'mas_next_depart'],
    ['stands at another airport', { at: arrival }, 'mas_next_park'],
    ['has the wrong aircraft', wrong, 'mas_next_misfit'],
  ],
  IN_FLIGHT: [
    ['flies', { at: onTheWay, sample: flies }, null],
    ['the game first saw halfway', { at: arrival, sample: flies, flight: flownFrom(onTheWay, 30) }, 'mas_next_miles'],
    ['has stopped before its destination', { at: onTheWay }, 'mas_next_elsewhere'],
    ['has the wrong aircraft', { at: onTheWay, sample: flies, ...wrong }, 'mas_next_misfit'],
    ['has made impossible movements', { at: arrival, screen: { hasFailed: true } }, 'mas_next_lost'],
    ['is a failed check ride', { at: onTheWay, screen: { checkRideFailed: true } }, 'mas_next_lost'],
    ['has crashed, and whose report the server refuses', { at: onTheWay, screen: { isReportRefused: true } }, 'mas_refused'],
  ],
  APPROACHING_ARRIVAL: [
    ['has flown enough', { at: arrival, flight: flownFrom(departure, 59) }, null],
    ['the game first saw halfway', { at: arrival, flight: flownFrom(onTheWay, 30) }, 'mas_next_miles'],
    ['landed without the game seeing it', { at: arrival, screen: { landedAt: 1 } }, 'mas_next_land'],
    ['has landed in the wrong aircraft', { at: arrival, screen: { landedAt: 1, isAircraftMismatch: true } }, 'mas_next_aircraft'],
    ['has landed elsewhere', { at: onTheWay }, 'mas_next_elsewhere'],
    [
      'has landed and still rolls',
      { at: arrival, sample: { groundSpeed: 60 }, flight: { ...flownFrom(departure, 59), landingDetection: landing } },
      'mas_next_show',
    ],
    ['has the wrong aircraft', { at: arrival, sample: flies, ...wrong }, 'mas_next_misfit'],
  ],
  INTER_STOP: [
    ['stands where the first leg ended', { at: arrival }, null],
    ['stands at its departure airport again', {}, 'mas_next_park'],
    ['has the wrong aircraft', wrong, 'mas_next_misfit'],
  ],
  COMPLETED: [['is over', {}, null]],
  LANDED: [['is being priced', { flight: { settlementPrep: { ...prep, requested: true } } }, 'mas_prep_preparing']],
  STOPPED: [
    [
      'has the wrong aircraft',
      { flight: { landingDetection: landing, aiProgressGate: hasStopped }, ...wrong },
      'mas_next_aircraft',
    ],
    ['is a passed check ride', { ...passed, flight: { ...passed.flight, canComplete: true } }, null],
    ['is a passed check ride, with another aircraft loaded since', { ...passed, ...wrong }, 'mas_next_show'],
    [
      'the server refuses to price',
      { flight: { settlementPrep: { ...prep, requested: true, blockedCode: 'X' } } },
      'mas_prep_blocked',
    ],
  ],
  PRICED: [
    ['can be reported', { flight: { settlementPrep: priced, canComplete: true } }, null],
    ['the simulator no longer shows', { flight: { settlementPrep: priced } }, 'mas_next_show'],
  ],
  REPORTED: [['waits for the answer', { screen: { openWish: { kind: 'report', ask: () => undefined } } }, 'mas_unanswered']],
  PAID: [['is paid', { flight: { settlementPrep: { ...priced, isPaid: true } } }, null]],
};

const judge = (phase: MissionPhase, { at = departure, aircraft = {}, player = 'DEP', ...change }: Change): FlightHint | null => {
  const mission = castPartialObject<ActiveMission>({
    departure: 'DEP',
    arrival: 'ARR',
    selectedAircraftId: 7,
    ...change.mission,
  });
  const known = { activeMission: mission, phase, canComplete: false, ...createEmptyMissionProgress(), ...change.flight };
  const own = { id: 7, server_instance_id: 'plane', parked_icao: 'DEP', ...aircraft };
  const sample = { ...exampleTelemetry, latitude: at.lat, longitude: at.lon, ...change.sample };
  return findFlightHint({
    mission,
    flight: castPartialObject<MissionState>(known),
    screen: {
      ...useUnsavedFlightState.getState(),
      departure: place(departure),
      arrival: place(arrival),
      ...change.screen,
    } as UnsavedFlightState,
    sample: change.sample === null ? null : castPartialObject<ReceivedFlightData>(sample),
    player: {
      currentAirportIcao: player,
      aircraft: aircraft === null ? [] : [castPartialObject<PlayerState['aircraft'][number]>(own)],
    },
  });
};

const isPhase = (name: string): name is MissionPhase => missionPhases.some((phase) => phase === name);

for (const [name, states] of Object.entries(cases)) {
  test.each(states)(
    `a hint tells the player what to do next (for a flight in the state ${name} that %s, the hint is $2)`,
    (_, change, textKey) => {
      expect(judge(isPhase(name) ? name : 'APPROACHING_ARRIVAL', change)?.textKey ?? null).toBe(textKey);
    },
  );
}

test('the hint names the airport where the player has to take off or land', () => {
  const mission = castPartialObject<ActiveMission>({ departure: 'DEP', arrival: 'ARR' });
  expect(formatFlightHint({ textKey: 'mas_next_depart' }, mission)).toContain('DEP');
  expect(formatFlightHint({ textKey: 'mas_next_elsewhere' }, mission)).toContain('ARR');
  const wayBack = judge('INTER_STOP', {});
  expect(wayBack && formatFlightHint(wayBack, mission)).toContain('ARR');
});
