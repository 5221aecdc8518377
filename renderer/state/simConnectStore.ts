/** What the page knows of the simulator. The store begins empty; `ensureListeners` fills it. */
import { create } from 'zustand';
import type { ReceivedFlightData, SimCrashSignal } from '../../rules/records/simulatorMessages.ts';
import type { StoreWithRequiredSelector } from './storeWithRequiredSelector.ts';
import type { TelemetryArrivalTimes } from './telemetryArrivalTimes.ts';

export interface SimConnect {
  /** The last crash that the simulator has reported. It stays until the next flight begins. */
  readonly crash: SimCrashSignal | null;
  /** Whether the main process is connected to the backend, the program that speaks with the simulator. */
  readonly bridgeConnected: boolean;
  /** Whether the backend is connected to the simulator. Null means that it isn't known yet, as in the fields below. */
  readonly simConnected: boolean | null;
  /** The newest sample. Code that needs every sample has to subscribe to the store, because rendering may skip some. */
  readonly flightData: ReceivedFlightData | null;
  /**
   * The first sample since the page loaded that could begin a flight: it was complete, and the simulator wasn't in a menu. Never
   * cleared, and changed only when the computer's clock changes.
   */
  readonly firstFlightReadyData: ReceivedFlightData | null;
  readonly simSessionActive: boolean | null;
  /** Above 0 the simulator is paused. */
  readonly pauseEx1: number | null;
  /** 1 while a flight runs, 0 without one. */
  readonly simState: number | null;
  /**
   * When the backend, the main process and the page received the newest sample, for reports that are written after `flightData`
   * is gone.
   */
  readonly lastTelemetryEvidence?: TelemetryArrivalTimes;
}

export const useSimConnectStore: StoreWithRequiredSelector<SimConnect> = create<SimConnect>(() => ({
  crash: null,
  bridgeConnected: false,
  simConnected: null,
  flightData: null,
  firstFlightReadyData: null,
  simSessionActive: null,
  pauseEx1: null,
  simState: null,
}));

export const isSimulatorPaused = ({ pauseEx1 }: Pick<SimConnect, 'pauseEx1'> = useSimConnectStore.getState()): boolean =>
  (pauseEx1 ?? 0) > 0;
