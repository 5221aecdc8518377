/**
 * Flies a mission in a test, and judges it by the rules of the game. It needs none of the game's screens, and a fake clock saves
 * the waiting.
 */
import { vi } from 'vitest';
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import { haversineNm } from '../rules/flight/greatCircle.ts';
import { isArrivalGroundContact, isStoppedOnGroundTelemetry, isTakeoffTelemetry } from '../rules/flight/groundContact.ts';
import { deriveLandingGrade } from '../rules/flight/landingGradeByAircraft.ts';
import {
  evaluateFlightValidationSample,
  requiredFlightDistanceNm,
  startFlightValidationCheckpoint,
} from '../rules/flight/resumableFlightValidation.ts';
import { APPROACH_RADIUS_NM, isWithinAirport, radiusForAirportType } from '../rules/flight/rulesByMissionPhase.ts';
import { isValidStartupFlightTelemetry, MISSION_TELEMETRY_FRESH_MS } from '../rules/flight/telemetryChecks.ts';
import type { Airport } from '../rules/records/airports.ts';
import type { LandingGrade, MissionPhase } from '../rules/records/mission.ts';
import type { FlightValidation } from '../rules/records/missionProgress.ts';
import type { FlightData } from '../rules/records/simulatorMessages.ts';
import type { BackendMessage } from './messages.ts';
import { createSimulatedFlight, type FlightRequest } from './requestsForSimulatedFlight.ts';
import { createSimulator, type Simulator } from './simulator.ts';

/**
 * The judge changes this one object in place, so everySecond sees the current state, and
 * flyMission returns the same object at the end.
 */
interface FlownMission {
  phase: MissionPhase;
  /**
   * The first failure stays, as it is only ever set with ??=.
   */
  failure: 'TELEPORT' | 'SLEW' | 'CRASH' | 'DISTANCE_INSUFFICIENT' | null;
  landing: LandingGrade | null;
  /** The highest g-force in the two seconds after the touchdown. */
  gForce: number;
  readonly samples: FlightData[];
}

/**
 * The longest time between the last sample in the air and the first on the ground for which the
 * contact still counts as a landing. Samples a second apart would miss it, so pollMsFor asks for
 * more of them near the ground.
 */
const CONTACT_GAP_MS = 250;
const LANDING_MS = 2000;

/**
 * Samples come more often the closer the ground is: at 3000 ft every 1000 ms, at 300 ft every 50
 * ms, at 80 ft every 20 ms. The landing is checked first, because the aircraft is already on the
 * ground then and would otherwise get 1000 ms.
 */
const pollMsFor = ({ agl, onGround }: FlightData, isLanding: boolean): number => {
  if (isLanding) return 20;
  if (onGround || agl > 500) return 1000;
  return agl > 100 ? 50 : 20;
};

const createJudge = (reference: ReferenceQueries, request: FlightRequest) => {
  const mission: FlownMission = { phase: 'IDLE', failure: null, landing: null, gForce: 0, samples: [] };
  const findArea = (icao: string) => {
    const airport = reference.airports.getByIcao(icao) as Airport;
    return { ...airport, radiusNm: radiusForAirportType(airport.type) };
  };
  const [departure, arrival] = [findArea(request.from), findArea(request.to)];
  const aircraft = reference.aircraft.getById(request.aircraft ?? '');
  // What the messages have told about the session so far. Samples are checked against it before
  // the departure, and crashes by its id.
  const session = { id: '', active: false, state: 0 };
  // Stays null until the takeoff. From then on, each sample is evaluated against the state that
  // the one before it left.
  let validation: FlightValidation | null = null;
  let touchedDownAt = Number.NEGATIVE_INFINITY;

  const judgeLanding = (sample: FlightData, at: number) => {
    // The current sample is already in the list, so these are the two before it. The grade comes
    // from the vertical speed of the earlier one.
    const [earlier, last] = mission.samples.slice(-3);
    if (sample.onGround && last?.onGround === false && at - (last.backend_received_at ?? 0) <= CONTACT_GAP_MS) {
      touchedDownAt = at;
      mission.landing = deriveLandingGrade(earlier?.verticalSpeed ?? 0, { missionType: 'PAX' }, aircraft);
    }
    // Before the first touchdown the difference is infinite, so nothing is recorded. The touchdown
    // sample itself counts, with a difference of 0.
    if (at - touchedDownAt < LANDING_MS) mission.gForce = Math.max(mission.gForce, sample.gForce);
  };

  /** Judges a sample, and returns after how many milliseconds the next one should come. */
  const judge = (sample: FlightData): number => {
    const { latitude: lat, longitude: lon, groundSpeed, onGround, simRate, backend_received_at: at = 0 } = sample;
    const position = { lat, lon };
    const isAt = (area: typeof arrival) => isWithinAirport(lat, lon, area.lat, area.lon, area.radiusNm);
    // This has to come before judgeLanding, which expects the current sample at the end of the
    // list.
    mission.samples.push(sample);

    if (mission.phase === 'IDLE') {
      const received = { ...sample, simStateAtReceipt: session.state, simSessionActiveAtReceipt: session.active };
      const isLive = isValidStartupFlightTelemetry(received);
      // The mission begins only with a valid sample of an aircraft that stands on the ground
      // within the departure airport. Until then, slewing isn't held against it.
      if (isLive && isStoppedOnGroundTelemetry(onGround, groundSpeed) && isAt(departure)) mission.phase = 'AT_DEPARTURE';
    } else if (sample.isSlewActive) mission.failure ??= 'SLEW';
    if (mission.phase === 'AT_DEPARTURE' && isTakeoffTelemetry(groundSpeed, onGround)) {
      mission.phase = 'IN_FLIGHT';
      validation = startFlightValidationCheckpoint({ position, at, groundSpeed, simRate });
    }
    if (!validation) return 1000;

    // Without an earlier validated sample, the gap is 0 and doesn't count as a discontinuity.
    const discontinuity = at - (validation.lastValidatedAt ?? at) > MISSION_TELEMETRY_FRESH_MS;
    const gap = { discontinuity, liveRecovery: true };
    const step = evaluateFlightValidationSample({ state: validation, position, at, groundSpeed, simRate, ...gap });
    validation = step.state;
    if (step.teleport) mission.failure ??= 'TELEPORT';
    if (haversineNm(lat, lon, arrival.lat, arrival.lon) <= APPROACH_RADIUS_NM) mission.phase = 'APPROACHING_ARRIVAL';
    judgeLanding(sample, at);
    if (isArrivalGroundContact({ atArrivalClose: isAt(arrival), onGround, groundSpeed })) {
      const { takeoffPosition, totalFlownNm } = validation;
      const requiredNm = requiredFlightDistanceNm({ departure, arrival, currentPosition: position, takeoffPosition });
      // A flight that was too short still becomes COMPLETED below, so a test has to look at the
      // failure as well as the phase.
      if (totalFlownNm < requiredNm) mission.failure ??= 'DISTANCE_INSUFFICIENT';
      mission.phase = 'COMPLETED';
    }
    return pollMsFor(sample, at - touchedDownAt < LANDING_MS);
  };

  // Returns the wished poll interval after a sample, and null after other messages, which leave
  // the interval as it is.
  const hear = (message: BackendMessage): number | null => {
    if (message.type === 'simSessionStarted') Object.assign(session, { id: message.data.sessionId, active: true });
    if (message.type === 'simState') session.state = message.value;
    if (message.type === 'simCrash' && message.data.sessionId === session.id) mission.failure ??= 'CRASH';
    return message.type === 'flightData' ? judge(message.data) : null;
  };
  return { mission, hear };
};

/**
 * Ten hours of the fake clock. A flight that takes longer is returned unfinished, without an
 * error.
 */
const LONGEST_SEC = 36_000;

/**
 * Flies until the mission is completed or has failed. `everySecond` is called after each second, and can change the flight.
 * Afterwards, the test has to restore the real clock with `vi.useRealTimers`.
 */
export const flyMission = (
  reference: ReferenceQueries,
  request: FlightRequest,
  everySecond: (simulator: Simulator, mission: FlownMission) => void = () => undefined,
): FlownMission => {
  // The fake clock has to come first, because createSimulator reads the time and starts a timer
  // right away.
  vi.useFakeTimers();
  const { mission, hear } = createJudge(reference, request);
  const simulator = createSimulator((message) => {
    const pollMs = hear(message);
    // The simulator is already assigned here, as createSimulator sends nothing by itself and the
    // first sample comes from a later timer.
    if (pollMs !== null) simulator.setPollRate(pollMs);
  });
  simulator.load(createSimulatedFlight(reference, request));
  for (let second = 0; second < LONGEST_SEC && mission.phase !== 'COMPLETED' && !mission.failure; second += 1) {
    // Runs all timers due in this second, so near the ground one step can bring 50 samples. The
    // loop looks at the outcome only afterwards.
    vi.advanceTimersByTime(1000);
    everySecond(simulator, mission);
  }
  simulator.stop();
  return mission;
};
