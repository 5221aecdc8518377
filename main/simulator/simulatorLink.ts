/** Connects the game with the simulator: starts the backend, and passes its messages on to the parts of the game. */
import { channel } from 'node:diagnostics_channel';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { Desktop } from '../../desktop/desktop.ts';
import type { FlightData, SimCrashSignal } from '../../rules/records/simulatorMessages.ts';
import type { Clock } from '../clock.ts';
import { pickAllowedEventFields } from '../diagnostics/diagnosticEventWithAllowedFields.ts';
import type { Diagnostics } from '../diagnostics/diagnostics.ts';
import type { DepartureGroundSample } from '../diagnostics/simulatorState.ts';
import type { PushToWindow } from '../handlers.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import { readLocalActiveMission } from '../save/storedMission.ts';
import { readPortFile } from './backendPort.ts';
import { createBackendReceiver } from './backendReceiver.ts';
import {
  type BackendDiagnosticHook,
  defaultDeps,
  type SimBackend,
  startDevelopmentSimBackend,
  startPackagedSimBackend,
} from './keepBackendRunning.ts';

interface SimulatorLinkServices {
  readonly desktop: Pick<Desktop, 'packaged' | 'folders'>;
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb'>;
  readonly diagnostics: Diagnostics;
  readonly pushToWindow: PushToWindow;
  readonly clock: Clock;
  /** Records the crash in the stored flight. Returns false when the crash is to be ignored. */
  readonly recordSimulatorCrash: (signal: SimCrashSignal) => boolean | undefined;
  readonly storedFlightCrashed: (offerToken: string) => boolean;
  /** Shows the player's position to other players. */
  readonly livePositionPublisher: {
    readonly handleTelemetry: (sample: FlightData) => void;
    readonly telemetryUnavailable: () => void;
  };
}

/** Publishes each telemetry sample for `tools/companionProcesses.mjs`, which runs only beside a game under development. */
const flightDataNews = channel('wingloom:flight-data');

export const createSimulatorLink = (services: SimulatorLinkServices) => {
  const { desktop, save, diagnostics, livePositionPublisher, clock } = services;
  const { localDiagnostics, recordConnectionDiagnostic, runtimeDiagnostics, simulatorState } = diagnostics;
  /**
   * Undefined before `startBackend`: the game then connects to any backend that runs already. Null when no backend is installed,
   * or after `stopBackend`.
   */
  let simBackend: SimBackend | null | undefined;

  const backendReceiver = createBackendReceiver({
    pushToWindow: services.pushToWindow,
    clock,
    findBackend: async () => {
      if (simBackend) return simBackend.findPlace();
      const port = simBackend === undefined ? readPortFile() : null;
      return port === null ? null : { port };
    },
    callbacks: {
      stampTelemetry: runtimeDiagnostics.receive,
      onTraceSnapshot: runtimeDiagnostics.backend,
      onCrash: services.recordSimulatorCrash,
      onDiagnostic: (event) => {
        // While no backend runs, this event comes every three seconds. Only the first one is logged, because the repeated ones
        // would push all other events out of the log.
        const isRepeated = event === 'BRIDGE_DISCONNECTED' && event === simulatorState.diagnosticConnectionState;
        simulatorState.diagnosticConnectionState = event;
        if (!isRepeated) recordConnectionDiagnostic(event);
      },
      onHealthDiagnostic: (report) => recordConnectionDiagnostic('SIM_RECOVERY', pickAllowedEventFields('SIM_RECOVERY', report)),
      onFlightData: (sample) => {
        const at = clock.now();
        simulatorState.diagnosticTelemetryAt = at;
        simulatorState.departureGroundSample = departureGroundSample(sample, at);
        livePositionPublisher.handleTelemetry(sample);
        flightDataNews.publish(sample);
      },
      onTelemetryUnavailable: () => {
        simulatorState.departureGroundSample = null;
        livePositionPublisher.telemetryUnavailable();
      },
    },
  });

  /**
   * Whether the latest crash in the simulator is stored in the player's flight. If not, a page that asks for the simulator's
   * state isn't told of the crash.
   */
  const isCrashStored = (): boolean => {
    const token = readLocalActiveMission(save.getGameStateDb())?.token;
    return typeof token === 'string' && services.storedFlightCrashed(token);
  };

  const recordBackendDiagnostic: BackendDiagnosticHook = (event, context) => localDiagnostics.record({ event, context });

  return {
    handlers: {
      'sim:get-current-status': () => {
        backendReceiver.informPage();
        return backendReceiver.getCurrentSimConnected();
      },
      'sim:get-current-flight-state': () => {
        const { crash, ...state } = backendReceiver.getCurrentFlightState();
        return crash && isCrashStored() ? { ...state, crash } : state;
      },
      'sim:get-airport-facility': backendReceiver.requestAirportFacility,
      'sim:set-poll-rate': (ms) => {
        backendReceiver.setPollRate(ms);
        return true;
      },
    } satisfies Partial<PageCallHandlers>,
    startBackend: () => {
      const { application, resources } = desktop.folders;
      simBackend = desktop.packaged
        ? startPackagedSimBackend(resources, defaultDeps, recordBackendDiagnostic)
        : startDevelopmentSimBackend(application, defaultDeps, recordBackendDiagnostic);
    },
    stopBackend: () => {
      simBackend?.stop();
      simBackend = null;
    },
    connect: backendReceiver.connect,
    /** To be called when the window is gone. After that, the game can't connect to the backend again. */
    disconnect: () => {
      backendReceiver.destroy();
      simulatorState.departureGroundSample = null;
    },
  };
};

const departureGroundSample = (sample: FlightData, at: number): DepartureGroundSample => {
  const { latitude, longitude, groundSpeed, onGround, isSlewActive } = sample;
  const { atcType, title, atcModel, liveryName, liveryFolder } = sample;
  return { latitude, longitude, groundSpeed, onGround, isSlewActive, at, atcType, title, atcModel, liveryName, liveryFolder };
};
