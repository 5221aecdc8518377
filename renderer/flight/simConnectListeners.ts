/** Fills the store of the simulator link with what the main process says. */
import { isValidStartupFlightTelemetry } from '../../rules/flight/telemetryChecks.ts';
import type { FlightData, ReceivedFlightData, SimFlightState } from '../../rules/records/telemetry.ts';
import { type SimConnect, useSimConnectStore } from '../state/simConnectStore.ts';
import { rendererTelemetryEvidence } from '../state/telemetryEvidence.ts';
import { followClock } from './clockChanges.ts';

const { getState, setState } = useSimConnectStore;

/** Without a simulator there is no flight: what was known of it is no longer true. */
const noSimulator = {
  simConnected: false,
  flightData: null,
  simSessionActive: null,
  pauseEx1: 0,
  simState: null,
} satisfies Partial<SimConnect>;

let isListening = false;
// Grows with all news of the flight, so that an answer from before them is known to be old.
let flightStateRevision = 0;

const noteFlightState = (news: Partial<SimConnect>) => {
  flightStateRevision += 1;
  setState(news);
};

/** By what held when the sample arrived. */
const isFlightReady = (sample: ReceivedFlightData): boolean => isValidStartupFlightTelemetry(sample, null);

const receiveSample = (data: FlightData) => {
  followClock();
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
    firstFlightReadyData: firstFlightReadyData ?? (isFlightReady(flightData) ? flightData : null),
    bridgeConnected: true,
    simConnected: true,
  });
};

/** News that came meanwhile hold before the answer. */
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
    // It came before the page knew of the flight, and may start it after all.
    ...(sample && isFlightReady(sample) && { flightData: sample, firstFlightReadyData: known.firstFlightReadyData ?? sample }),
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

/** Does its work once, for as long as the page lives. */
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

  // Before it answers, the main process also tells whether its link to the backend is up.
  // Unanswered questions change nothing: the next news do.
  readCurrentStatus().catch(() => undefined);
  readCurrentFlightState().catch(() => undefined);
};
