/** Runs a simulated flight in real time, and sends the messages that a real simulator's backend would send. */
import { randomUUID } from 'node:crypto';
import type { Position } from '../rules/records/columnTypes.ts';
import type { FlightData, SimCrashSignal, TelemetryTrace } from '../rules/records/simulatorMessages.ts';
import type { AircraftIdentity } from './flight/aircraftIdentity.ts';
import {
  actualSimRate,
  advanceFlightState,
  type FlightPhase,
  type FlightState,
  fallToGround,
  flightPhaseOf,
  heightAboveGroundFt,
  jumpToArrival,
  parkedState,
} from './flight/flightModel.ts';
import type { FlightPlan } from './flight/flightPlan.ts';
import { headingOfPose, toLatitudeAndLongitude } from './flight/globe.ts';
import type { BackendMessage } from './messages.ts';

/** Changes to the running simulator. Each of them is possible at any time. */
export interface SimulatorCommand {
  readonly simRate?: number;
  readonly paused?: boolean;
  /** Whether the aircraft is held where it is, as in a simulator's slew mode. */
  readonly slewing?: boolean;
  /** Moves the aircraft to shortly before its destination. */
  readonly teleport?: true;
  readonly crash?: SimCrashSignal['source'];
  /** False acts as if the simulator were closed, while the flight goes on. */
  readonly connected?: boolean;
  /** Ends the flight, as if the player went back to the simulator's menu. */
  readonly end?: true;
}

export interface LoadedFlight {
  /** The request from which the flight was made. The same request gives the same flight. */
  readonly request: unknown;
  readonly from: string;
  readonly to: string;
  readonly plan: FlightPlan;
  readonly identity: AircraftIdentity;
  readonly simRate: number;
}

export interface FlightInProgress extends LoadedFlight {
  readonly id: string;
  readonly state: FlightState;
  readonly paused: boolean;
  readonly slewing: boolean;
  readonly crash: SimCrashSignal | null;
}

export interface SimulatorAndFlightStatus {
  readonly connected: boolean;
  readonly flight:
    | (FlightData & {
        readonly from: string;
        readonly to: string;
        readonly phase: FlightPhase | 'crashed';
        readonly paused: boolean;
        readonly flownNm: number;
        readonly lengthNm: number;
        /** Points on the path, to draw it on a map. */
        readonly way: readonly Position[];
      })
    | null;
}

export interface Simulator {
  /** The current flight, or null. */
  readonly session: FlightInProgress | null;
  load(flight: LoadedFlight): void;
  obey(command: SimulatorCommand): void;
  /** Milliseconds between two samples. */
  setPollRate(ms: number): void;
  /** Returns the messages that a new connection gets first. */
  greet(): readonly BackendMessage[];
  report(): SimulatorAndFlightStatus;
  stop(): void;
}

const WAY_POINTS = 200;
const USUAL_INTERVAL_MS = 1000;
const SHORTEST_INTERVAL_MS = 10;
const LONGEST_INTERVAL_MS = 5000;

/**
 * Returns the flight as it is after this many real seconds. In fast motion, more simulated time than that passes. A paused,
 * slewing or crashed flight stays as it is.
 */
export const advanceFlightUnlessStopped = (flight: FlightInProgress, seconds: number): FlightInProgress => {
  const { plan, state, simRate, paused, slewing, crash } = flight;
  return paused || slewing || crash ? flight : { ...flight, state: advanceFlightState(plan, state, seconds, simRate) };
};

/** `tell` sends a message to the game. `session` is a stored flight to resume, or null. */
export const createSimulator = (tell: (message: BackendMessage) => void, session: FlightInProgress | null = null): Simulator => {
  const streamId = randomUUID();
  let sequence = 0;
  let trace: TelemetryTrace = {};
  let connected = true;
  let caughtUpAt = performance.now();

  const say = (message: BackendMessage) => {
    if (connected) tell({ ...message, trace });
  };

  const catchUp = () => {
    const now = performance.now();
    // If the computer has slept, the flight doesn't catch up on that time.
    const seconds = Math.min(now - caughtUpAt, LONGEST_INTERVAL_MS) / 1000;
    caughtUpAt = now;
    if (session) session = advanceFlightUnlessStopped(session, seconds);
  };

  const sampleOf = ({ plan, state, identity, simRate, slewing }: FlightInProgress): FlightData => {
    const pose = plan.path.at(state.alongNm);
    const { lat, lon } = toLatitudeAndLongitude(pose);
    const agl = heightAboveGroundFt(plan, state);
    return {
      latitude: lat,
      longitude: lon,
      altitude: state.altitudeFt,
      agl,
      heading: headingOfPose(pose),
      groundSpeed: slewing ? 0 : state.speedKts,
      verticalSpeed: slewing ? 0 : state.verticalFpm,
      gForce: state.gForce,
      onGround: state.onGround,
      simRate: actualSimRate(plan, state, simRate),
      isSlewActive: slewing,
      ambientInCloud: agl > 4000 && agl < 6000,
      ...identity,
    };
  };

  const takeSample = () => {
    catchUp();
    if (!session || !connected) return;
    sequence += 1;
    trace = {
      backend_stream_id: streamId,
      backend_seq: sequence,
      backend_received_at: Date.now(),
      backend_monotonic_ms: performance.now(),
    };
    tell({ type: 'flightData', data: { ...sampleOf(session), ...trace } });
  };

  let intervalMs = USUAL_INTERVAL_MS;
  let dueAt = performance.now();
  const wait = () => setTimeout(tick, Math.max(0, dueAt - performance.now()));
  const tick = () => {
    // Without a flight, the timer stops. The next flight starts it again.
    if (!session) return;
    // The next sample is due one interval after the last one was due, not one interval from now, so that delays don't add up.
    // Missed samples are left out.
    dueAt = Math.max(dueAt + intervalMs, performance.now());
    timer = wait();
    takeSample();
  };
  let timer = wait();
  const wake = () => {
    const now = performance.now();
    dueAt = Math.max(now, Math.min(dueAt, now + intervalMs));
    clearTimeout(timer);
    timer = wait();
  };

  const greet = (): BackendMessage[] => {
    if (!connected) return [{ type: 'simDisconnected' }];
    if (!session) return [{ type: 'simConnected', data: {} }, { type: 'simSessionEnded' }, { type: 'simState', value: 0 }];
    const { id: sessionId, crash, paused } = session;
    return [
      { type: 'simConnected', data: { sessionId } },
      // After a crash, `simSessionStarted` would make the game forget the crash.
      crash ? { type: 'simCrash', data: crash } : { type: 'simSessionStarted', data: { sessionId } },
      { type: 'simState', value: 1 },
      { type: 'simPauseEx1', value: Number(paused) },
    ];
  };

  const end = () => {
    if (!session) return;
    session = null;
    say({ type: 'simSessionEnded' });
    say({ type: 'simState', value: 0 });
  };

  const setConnected = (wished: boolean) => {
    if (wished === connected) return;
    if (!wished) say({ type: 'connectionDiagnostic', data: { detail: { cause_code: 'SIMULATOR_QUIT' }, trace } });
    connected = wished;
    for (const message of greet()) tell(message);
  };

  const steer = (flight: FlightInProgress, { simRate, paused, slewing, teleport, crash }: SimulatorCommand): FlightInProgress => {
    const { plan, state, id } = flight;
    return {
      ...flight,
      simRate: simRate ?? flight.simRate,
      paused: paused ?? flight.paused,
      slewing: slewing ?? flight.slewing,
      ...(teleport && { state: jumpToArrival(plan, state) }),
      ...(crash &&
        !flight.crash && {
          state: fallToGround(plan, state),
          crash: { id: randomUUID(), source: crash, sessionId: id, occurredAt: Date.now() },
        }),
    };
  };

  return {
    get session() {
      catchUp();
      return session;
    },
    greet,
    load: (flight) => {
      catchUp();
      end();
      const id = randomUUID();
      session = { ...flight, id, state: parkedState(flight.plan), paused: false, slewing: false, crash: null };
      say({ type: 'simSessionStarted', data: { sessionId: id } });
      say({ type: 'simState', value: 1 });
      say({ type: 'simPauseEx1', value: 0 });
      wake();
    },

    obey: (command) => {
      catchUp();
      if (session) {
        const before = session;
        session = steer(before, command);
        if (session.paused !== before.paused) say({ type: 'simPauseEx1', value: Number(session.paused) });
        if (session.crash && !before.crash) say({ type: 'simCrash', data: session.crash });
      }
      if (command.end) end();
      if (command.connected !== undefined) setConnected(command.connected);
    },

    setPollRate: (ms) => {
      intervalMs = Math.min(LONGEST_INTERVAL_MS, Math.max(SHORTEST_INTERVAL_MS, ms));
      wake();
    },

    report: () => {
      catchUp();
      if (!session) return { connected, flight: null };
      const { from, to, plan, state, crash, paused } = session;
      const { path } = plan;
      const phase: FlightPhase | 'crashed' = crash ? 'crashed' : flightPhaseOf(plan, state);
      const way = Array.from({ length: WAY_POINTS + 1 }, (_, i) =>
        toLatitudeAndLongitude(path.at((path.lengthNm * i) / WAY_POINTS)),
      );
      const progress = { from, to, phase, paused, flownNm: state.alongNm, lengthNm: path.lengthNm, way };
      return { connected, flight: { ...sampleOf(session), ...progress } };
    },

    stop: () => clearTimeout(timer),
  };
};
