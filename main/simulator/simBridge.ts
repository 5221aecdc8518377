/** Knows what the simulator backend has said of the simulator, and tells the window. */
import { readTelemetryTrace } from '../../rules/flight/telemetryTrace.ts';
import type {
  AirportFacilityResult,
  FlightData,
  SimCrashSignal,
  SimFlightState,
  TelemetryTrace,
} from '../../rules/records/telemetry.ts';
import type { Clock } from '../clock.ts';
import { errorText } from '../errorText.ts';
import type { PushToWindow } from '../handlers.ts';
import type { Fields } from '../untypedFields.ts';
import { createAirportFacilities } from './airportFacilities.ts';
import { type BackendLinkOptions, createBackendLink } from './backendLink.ts';
import { type BackendMessage, readBackendMessage, type SessionNews } from './backendMessages.ts';
import { createSampleLimit } from './sampleLimit.ts';

interface SimBridgeCallbacks {
  /** Gives the stamps to merge into a sample. */
  readonly stampTelemetry: (sample: FlightData) => TelemetryTrace;
  /**
   * Called for a trace on any message, and also for one inside the data of a
   * `connectionDiagnostic`. A message that carries both calls it twice.
   */
  readonly onTraceSnapshot: (trace: unknown) => void;
  /** False: the signal counts for nothing. */
  readonly onCrash: (signal: SimCrashSignal) => boolean | undefined;
  readonly onDiagnostic: (event: 'BRIDGE_CONNECTED' | 'BRIDGE_DISCONNECTED' | 'SIM_CONNECTED' | 'SIM_DISCONNECTED') => void;
  /** In the backend's own words: they may name a folder, and so the player. */
  readonly onHealthDiagnostic: (report: Fields) => void;
  readonly onFlightData: (sample: FlightData) => void;
  /** The backend or the simulator is gone. */
  readonly onTelemetryUnavailable: () => void;
}

interface SimBridge {
  connect(): void;
  /** For good. */
  destroy(): void;
  /** Null until the backend has said so. */
  getCurrentSimConnected(): boolean | null;
  getCurrentFlightState(): SimFlightState;
  requestAirportFacility(icao: string): Promise<AirportFacilityResult>;
  /** Milliseconds between two samples. Holds for a backend that comes back, too. */
  setPollRate(ms: number): void;
  /** Tells a page that has just loaded what it has missed and can't ask for. */
  informPage(): void;
}

interface SimBridgeOptions extends Pick<BackendLinkOptions, 'findBackend'> {
  readonly callbacks: SimBridgeCallbacks;
  readonly pushToWindow: PushToWindow;
  readonly clock: Clock;
}

/**
 * Picks the one member of the message union with this type, so each taker below sees the fields of
 * its own message.
 */
type MessageOf<Type> = Extract<BackendMessage, { readonly type: Type }>;

export const createSimBridge = ({ callbacks, pushToWindow, clock, findBackend }: SimBridgeOptions): SimBridge => {
  let simConnected: boolean | null = null;
  let simSessionActive: boolean | null = null;
  let simState: number | null = null;
  // Kept as the whole message, since `informPage` sends it again unchanged.
  let pause: MessageOf<'simPauseEx1'> | null = null;
  // The session that a crash must name to count. It outlives a lost link, as does `lastCrash`, so
  // a backend that comes back and repeats the same crash isn't heard twice.
  let crashSessionId: string | null = null;
  let lastCrash: SimCrashSignal | null = null;
  let pollRate: number | null = null;
  let complaints = new Set<string>();
  const maySamplePass = createSampleLimit(clock);

  // Shared by a simulator that leaves and a link that closes. `simConnected` becomes false rather
  // than null, even if the backend never spoke of a simulator.
  const forgetSimulator = () => {
    simConnected = false;
    simSessionActive = null;
    simState = null;
    pause = null;
    callbacks.onTelemetryUnavailable();
  };

  const noteSession = ({ data }: SessionNews) => {
    const sessionId = data?.sessionId;
    // A session that is already known must keep its crash: `simConnected` may name it again after
    // the link was lost.
    if (typeof sessionId !== 'string' || !sessionId || sessionId === crashSessionId) return;
    crashSessionId = sessionId;
    lastCrash = null;
  };

  const isNewCrash = (signal: SimCrashSignal): boolean => {
    const { id, sessionId, occurredAt } = signal;
    // Refuses a crash of another session, one from the future, and a repeat of the last one. With
    // the clock at 1000, a crash at 1000 passes and one at 1001 doesn't. Before any session is
    // named, no session id matches.
    if (sessionId !== crashSessionId || occurredAt > clock.now() || id === lastCrash?.id) return false;
    try {
      // Only an explicit false refuses the crash; undefined lets it through.
      return callbacks.onCrash(signal) !== false;
    } catch (error) {
      console.error('[SimBridge] Crash persistence failed', error);
      // A crash that couldn't be stored still counts, so the page hears of it and a repeat with
      // the same id isn't tried again.
      return true;
    }
  };

  let isPageLost = false;
  /** Thousands of samples may be lost: the log tells when that begins and when it ends. */
  const tellPage: PushToWindow = (channel, ...payload) => {
    const isTaken = pushToWindow(channel, ...payload);
    // Only false means lost. A push that returns undefined counts as taken.
    const isLost = isTaken === false;
    // Reports only a change: after taken, lost, lost, taken, the log gets one error and one
    // recovery.
    if (isLost !== isPageLost) {
      isPageLost = isLost;
      callbacks.onHealthDiagnostic({ cause_code: isLost ? 'RENDERER_SEND_ERROR' : 'RENDERER_SEND_RECOVERED' });
    }
    return isTaken;
  };

  // The mapped type demands a taker for each message type, so a new type in the union fails to
  // compile until it is handled here.
  const takers: { readonly [Type in BackendMessage['type']]: (message: MessageOf<Type>) => void } = {
    airportFacilityResult: ({ data }) => facilities.settle(data),
    connectionDiagnostic: ({ data }) => {
      if (data.trace) callbacks.onTraceSnapshot(data.trace);
      // The trace fields are spread last and win over fields of the same name in the report.
      callbacks.onHealthDiagnostic({ ...(data.detail ?? data), ...readTelemetryTrace(data.trace) });
    },
    simConnected: (message) => {
      noteSession(message);
      simConnected = true;
      callbacks.onDiagnostic('SIM_CONNECTED');
      tellPage('sim:simConnected', message);
    },
    simDisconnected: (message) => {
      callbacks.onDiagnostic('SIM_DISCONNECTED');
      forgetSimulator();
      tellPage('sim:simDisconnected', message);
    },
    simSessionStarted: (message) => {
      noteSession(message);
      // `noteSession` leaves the crash alone when the id is unchanged or absent, but a session
      // that starts must begin without one.
      lastCrash = null;
      simSessionActive = true;
      tellPage('sim:simSessionStarted', message);
    },
    simSessionEnded: (message) => {
      // The crash stays, so a page can still ask for it after the session has ended.
      simSessionActive = false;
      tellPage('sim:simSessionEnded', message);
    },
    simState: (message) => {
      simState = message.value;
      tellPage('sim:simState', message);
    },
    simPauseEx1: (message) => {
      pause = message;
      tellPage('sim:simPauseEx1', message);
    },
    simCrash: (message) => {
      if (!isNewCrash(message.data)) return;
      // Set only after the crash was accepted. One that `onCrash` refused may therefore come again
      // with the same id and be offered once more.
      lastCrash = message.data;
      tellPage('sim:simCrash', message);
    },
    flightData: (message) => {
      // Throwing drops the sample before anything is stamped or stored, and lets `onText` log it
      // once per connection instead of once per sample.
      if (!maySamplePass()) throw new Error('TOO_MANY_SAMPLES');
      // The stamps replace fields of the same name in the sample. The game and the page both get
      // this merged copy.
      const data = { ...message.data, ...callbacks.stampTelemetry(message.data) };
      callbacks.onFlightData(data);
      tellPage('sim:flightData', { ...message, data });
    },
  };

  const take = (message: BackendMessage) => {
    if (message.trace) callbacks.onTraceSnapshot(message.trace);
    // The compiler can't see that the looked-up taker fits this very message; the type of `takers`
    // guarantees it, so the cast is sound.
    const taker = takers[message.type] as (message: BackendMessage) => void;
    taker(message);
  };

  const link = createBackendLink({
    clock,
    findBackend,
    onOpen: () => {
      // Each new connection may log each kind of fault once again.
      complaints = new Set();
      callbacks.onDiagnostic('BRIDGE_CONNECTED');
      console.log('[SimBridge] WebSocket connected to backend');
      // A backend that was started anew doesn't know the rate the page chose earlier, so it is
      // sent at each opening.
      if (pollRate !== null) setPollRate(pollRate);
      tellPage('sim:bridge:connected');
    },
    onText: (text) => {
      try {
        take(readBackendMessage(text));
      } catch (error) {
        // Once for each kind of fault: the next message may have it too, and come in 20 ms.
        const code = errorText(error);
        if (complaints.has(code)) return;
        complaints.add(code);
        console.warn(`[SimBridge] A message of the backend is dropped: ${code}`);
      }
    },
    onClose: () => {
      callbacks.onDiagnostic('BRIDGE_DISCONNECTED');
      console.log('[SimBridge] WebSocket disconnected — will retry in 3s');
      // With the link closed, no `simDisconnected` can arrive, so the state is cleared here.
      forgetSimulator();
      tellPage('sim:bridge:disconnected');
    },
  });
  const facilities = createAirportFacilities({
    // An open link isn't enough: the backend may run without a simulator, and `simConnected` may
    // still be null.
    isConnected: () => link.isOpen && simConnected === true,
    sendToBackend: link.sendToBackend,
    clock,
  });
  const setPollRate = (value: number) => {
    // Stored before sending, so that `onOpen` can send it again on a later connection.
    pollRate = value;
    link.sendToBackend({ type: 'setPollRate', value });
  };

  return {
    connect: link.connect,
    destroy: () => {
      link.destroy();
      facilities.giveUp();
    },
    getCurrentSimConnected: () => simConnected,
    // Without a crash the key is absent, not null, because spreading null adds nothing.
    getCurrentFlightState: () => ({ simSessionActive, simState, ...(lastCrash && { crash: lastCrash }) }),
    requestAirportFacility: facilities.requestAirportFacility,
    setPollRate,
    // The session, `simState` and crash aren't sent here, since `getCurrentFlightState` gives
    // them. The pause has no such getter.
    informPage: () => {
      if (link.isOpen) tellPage('sim:bridge:connected');
      if (pause) tellPage('sim:simPauseEx1', pause);
    },
  };
};
