/** Stores what the main process reports about the simulator. */
import { isValidStartupFlightTelemetry } from '../../rules/flight/telemetryChecks.ts';
import type { FlightData, ReceivedFlightData, SimFlightState } from '../../rules/records/simulatorMessages.ts';
import { type SimConnect, useSimConnectStore } from '../state/simConnectStore.ts';
import { rendererTelemetryEvidence } from '../state/telemetryArrivalTimes.ts';
import { correctFlightTimes } from './computerClockChanges.ts';

const { getState, setState } = useSimConnectStore;

/**
 * What the store holds after the simulator has been disconnected. The values about the flight are cleared, because they are
 * outdated.
 */
const noSimulator = {
  simConnected: false,
  flightData: null,
  simSessionActive: null,
  pauseEx1: 0,
  simState: null,
} satisfies Partial<SimConnect>;

let isListening = false;
// Counts the events about the flight. If an event comes while the page is asking the main process for the flight's state, the
// answer is outdated.
let flightStateRevision = 0;

const noteFlightState = (news: Partial<SimConnect>) => {
  flightStateRevision += 1;
  setState(news);
};

const receiveSample = (data: FlightData) => {
  correctFlightTimes();
  const { simState, simSessionActive, firstFlightReadyData } = getState();
  const flightData: ReceivedFlightData = {
    ...data,
    receivedAt: Date.now(),
    receivedMonotonicAt: performance.now(),
    simStateAtReceipt: simState,
    simSessionActiveAtReceipt: simSessionActive,
  };
  setState({
    flightData,
    lastTelemetryEvidence: rendererTelemetryEvidence(flightData),
    firstFlightReadyData: firstFlightReadyData ?? (isValidStartupFlightTelemetry(flightData) ? flightData : null),
    bridgeConnected: true,
    simConnected: true,
  });
};

/** Stores the main process's answer where no event has set a value yet. Events that came meanwhile are newer than the answer. */
const applyCurrentFlightStateSnapshot = ({ simState, simSessionActive, crash }: SimFlightState) => {
  const known = getState();
  const sample = known.flightData && {
    ...known.flightData,
    simStateAtReceipt: known.flightData.simStateAtReceipt ?? simState,
    simSessionActiveAtReceipt: known.flightData.simSessionActiveAtReceipt ?? simSessionActive,
  };
  setState({
    simSessionActive: known.simSessionActive ?? simSessionActive,
    simState: known.simState ?? simState,
    crash: known.crash ?? crash ?? null,
    // The sample may have come before the page knew the simulator's state. Only with this state can the page tell whether the
    // sample belongs to a running flight.
    ...(sample &&
      isValidStartupFlightTelemetry(sample) && {
        flightData: sample,
        firstFlightReadyData: known.firstFlightReadyData ?? sample,
      }),
  });
};

const readCurrentStatus = async () => {
  const simConnected = await window.simAPI.getCurrentStatus();
  if (simConnected === null || getState().simConnected !== null) return;
  setState({ simConnected, ...(simConnected && { bridgeConnected: true }) });
};

const readCurrentFlightState = async () => {
  const revision = flightStateRevision;
  const state = await window.simAPI.getCurrentFlightState();
  if (revision === flightStateRevision) applyCurrentFlightStateSnapshot(state);
};

/** Adds the listeners. Only the first call does anything. */
export const ensureListeners = (): void => {
  const { simAPI } = window;
  if (isListening || !simAPI) return;
  isListening = true;
  simAPI.onBridgeConnected(() => setState({ bridgeConnected: true }));
  simAPI.onBridgeDisconnected(() => noteFlightState({ ...noSimulator, bridgeConnected: false }));
  simAPI.onSimConnected(() => setState({ simConnected: true }));
  simAPI.onSimDisconnected(() => noteFlightState(noSimulator));
  simAPI.onFlightData(receiveSample);
  simAPI.onSimCrash((crash) => setState({ crash }));
  simAPI.onSimSessionStarted(() => noteFlightState({ simSessionActive: true, crash: null }));
  simAPI.onSimSessionEnded(() => noteFlightState({ simSessionActive: false }));
  simAPI.onSimPauseEx1((pauseEx1) => setState({ pauseEx1 }));
  simAPI.onSimState((simState) => noteFlightState({ simState }));

  // These calls read what happened before the page listened. If a call fails, the next event brings the same news. The first call
  // also makes the main process send an event that says whether the backend is connected.
  readCurrentStatus().catch(() => undefined);
  readCurrentFlightState().catch(() => undefined);
};
