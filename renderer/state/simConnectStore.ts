/** What the page knows of the simulator. The store begins empty; `ensureListeners` fills it. */
import { create } from 'zustand';
import type { ReceivedFlightData, SimCrashSignal } from '../../rules/records/telemetry.ts';
import type { SelectedStore } from './selectedStore.ts';
import type { TelemetryEvidence } from './telemetryEvidence.ts';

export interface SimConnect {
  /** Stays until the next flight begins. */
  readonly crash: SimCrashSignal | null;
  /** The main process reaches the simulator backend. */
  readonly bridgeConnected: boolean;
  /** The backend reaches the simulator. Null: not known yet, as in the next fields. */
  readonly simConnected: boolean | null;
  /** The newest sample. Whoever must see each one subscribes to the store instead of rendering it. */
  readonly flightData: ReceivedFlightData | null;
  /** The first sample of this page that could start a flight. Never cleared. */
  readonly firstFlightReadyData: ReceivedFlightData | null;
  readonly simSessionActive: boolean | null;
  /** Above 0 the simulator is paused. */
  readonly pauseEx1: number | null;
  /** 1 while a flight runs, 0 without one. */
  readonly simState: number | null;
  /** Of the newest sample, for reports that are written after it is gone. */
  readonly lastTelemetryEvidence?: TelemetryEvidence;
}

export const useSimConnectStore: SelectedStore<SimConnect> = create<SimConnect>(() => ({
  crash: null,
  bridgeConnected: false,
  simConnected: null,
  flightData: null,
  firstFlightReadyData: null,
  simSessionActive: null,
  pauseEx1: null,
  simState: null,
}));

export const isPaused = ({ pauseEx1 }: Pick<SimConnect, 'pauseEx1'> = useSimConnectStore.getState()): boolean =>
  (pauseEx1 ?? 0) > 0;
