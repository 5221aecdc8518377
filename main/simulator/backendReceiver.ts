/** Keeps the state of the simulator as the backend reports it, and passes the backend's messages on to the window. */
import { readTelemetryTrace } from '../../rules/flight/telemetryTrace.ts';
import type {
  AirportFacilityResult,
  FlightData,
  SimCrashSignal,
  SimFlightState,
  TelemetryTrace,
} from '../../rules/records/simulatorMessages.ts';
import type { Clock } from '../clock.ts';
import { errorText } from '../errorText.ts';
import type { PushToWindow } from '../handlers.ts';
import type { Fields } from '../readUntypedValues.ts';
import { createAirportFacilityReader } from './airportFacilityReader.ts';
import { type BackendLinkOptions, createBackendLink } from './backendLink.ts';
import { type BackendMessage, readBackendMessage, type SimulatorFlightSessionReport } from './backendMessages.ts';
import { createTelemetryRateLimit } from './telemetryRateLimit.ts';

interface BackendReceiverCallbacks {
  /** Returns the sequence number and times that are added to a sample, so that its way to the page can be followed. */
  readonly stampTelemetry: (sample: FlightData) => TelemetryTrace;
  readonly onTraceSnapshot: (trace: unknown) => void;
  /** Called when the simulator reports that the aircraft has crashed. Returns false when the crash is to be ignored. */
  readonly onCrash: (signal: SimCrashSignal) => boolean | undefined;
  readonly onDiagnostic: (event: 'BRIDGE_CONNECTED' | 'BRIDGE_DISCONNECTED' | 'SIM_CONNECTED' | 'SIM_DISCONNECTED') => void;
  /** Called with a health report from the backend, whose texts might still hold a file path with the player's name. */
  readonly onHealthDiagnostic: (report: Fields) => void;
  readonly onFlightData: (sample: FlightData) => void;
  /** Called when the backend or the simulator is gone. */
  readonly onTelemetryUnavailable: () => void;
}

interface BackendReceiver {
  connect(): void;
  /** Closes the connection to the backend for good. */
  destroy(): void;
  /** Returns null until the backend has said whether the simulator is connected. */
  getCurrentSimConnected(): boolean | null;
  getCurrentFlightState(): SimFlightState;
  requestAirportFacility(icao: string): Promise<AirportFacilityResult>;
  /** Sets the time between two samples, also for a backend that connects later. */
  setPollRate(ms: number): void;
  /** Tells a page that has just loaded whether the backend is connected, and whether the flight is paused. */
  informPage(): void;
}

interface BackendReceiverOptions extends Pick<BackendLinkOptions, 'findBackend'> {
  readonly callbacks: BackendReceiverCallbacks;
  readonly pushToWindow: PushToWindow;
  readonly clock: Clock;
}

type MessageOf<Type> = Extract<BackendMessage, { readonly type: Type }>;

export const createBackendReceiver = ({
  callbacks,
  pushToWindow,
  clock,
  findBackend,
}: BackendReceiverOptions): BackendReceiver => {
  let simConnected: boolean | null = null;
  let simSessionActive: boolean | null = null;
  let simState: number | null = null;
  let pause: MessageOf<'simPauseEx1'> | null = null;
  let crashSessionId: string | null = null;
  let lastCrash: SimCrashSignal | null = null;
  let pollRate: number | null = null;
  let complaints = new Set<string>();
  const maySamplePass = createTelemetryRateLimit(clock);

  const forgetSimulator = () => {
    simConnected = false;
    simSessionActive = null;
    simState = null;
    pause = null;
    callbacks.onTelemetryUnavailable();
  };

  const noteSession = ({ data }: SimulatorFlightSessionReport) => {
    const sessionId = data?.sessionId;
    if (typeof sessionId !== 'string' || !sessionId || sessionId === crashSessionId) return;
    crashSessionId = sessionId;
    lastCrash = null;
  };

  const isNewCrash = (signal: SimCrashSignal): boolean => {
    const { id, sessionId, occurredAt } = signal;
    if (sessionId !== crashSessionId || occurredAt > clock.now() || id === lastCrash?.id) return false;
    try {
      return callbacks.onCrash(signal) !== false;
    } catch (error) {
      console.error('[SimBridge] Crash persistence failed', error);
      return true;
    }
  };

  let isPageLost = false;
  /**
   * Sends a message to the page. The page can miss thousands of messages in a row, so only the first loss and the first success
   * after it are logged.
   */
  const tellPage: PushToWindow = (channel, ...payload) => {
    const isTaken = pushToWindow(channel, ...payload);
    const isLost = isTaken === false;
    if (isLost !== isPageLost) {
      isPageLost = isLost;
      callbacks.onHealthDiagnostic({ cause_code: isLost ? 'RENDERER_SEND_ERROR' : 'RENDERER_SEND_RECOVERED' });
    }
    return isTaken;
  };

  const takers: { readonly [Type in BackendMessage['type']]: (message: MessageOf<Type>) => void } = {
    airportFacilityResult: ({ data }) => facilities.settle(data),
    connectionDiagnostic: ({ data }) => {
      if (data.trace) callbacks.onTraceSnapshot(data.trace);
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
      lastCrash = null;
      simSessionActive = true;
      tellPage('sim:simSessionStarted', message);
    },
    simSessionEnded: (message) => {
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
      lastCrash = message.data;
      tellPage('sim:simCrash', message);
    },
    flightData: (message) => {
      if (!maySamplePass()) throw new Error('TOO_MANY_SAMPLES');
      const data = { ...message.data, ...callbacks.stampTelemetry(message.data) };
      callbacks.onFlightData(data);
      tellPage('sim:flightData', { ...message, data });
    },
  };

  const take = (message: BackendMessage) => {
    if (message.trace) callbacks.onTraceSnapshot(message.trace);
    const taker = takers[message.type] as (message: BackendMessage) => void;
    taker(message);
  };

  const link = createBackendLink({
    clock,
    findBackend,
    onOpen: () => {
      complaints = new Set();
      callbacks.onDiagnostic('BRIDGE_CONNECTED');
      console.log('[SimBridge] WebSocket connected to backend');
      if (pollRate !== null) setPollRate(pollRate);
      tellPage('sim:bridge:connected');
    },
    onText: (text) => {
      try {
        take(readBackendMessage(text));
      } catch (error) {
        // Each kind of fault is logged only once, because every further message, 20 ms apart, might have the same fault.
        const code = errorText(error);
        if (complaints.has(code)) return;
        complaints.add(code);
        console.warn(`[SimBridge] A message of the backend is dropped: ${code}`);
      }
    },
    onClose: () => {
      callbacks.onDiagnostic('BRIDGE_DISCONNECTED');
      console.log('[SimBridge] WebSocket disconnected — will retry in 3s');
      forgetSimulator();
      tellPage('sim:bridge:disconnected');
    },
  });
  const facilities = createAirportFacilityReader({
    isConnected: () => link.isOpen && simConnected === true,
    sendToBackend: link.sendToBackend,
    clock,
  });
  const setPollRate = (value: number) => {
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
    getCurrentFlightState: () => ({ simSessionActive, simState, ...(lastCrash && { crash: lastCrash }) }),
    requestAirportFacility: facilities.requestAirportFacility,
    setPollRate,
    informPage: () => {
      if (link.isOpen) tellPage('sim:bridge:connected');
      if (pause) tellPage('sim:simPauseEx1', pause);
    },
  };
};
