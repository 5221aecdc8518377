/** The simulator as the rest of the program sees it: the backend, the bridge to it, and who hears what of them. */
import { channel } from 'node:diagnostics_channel';
import type { Handlers } from '../../bridge/objects.ts';
import type { Desktop } from '../../desktop/desktop.ts';
import type { FlightData, SimCrashSignal } from '../../rules/records/telemetry.ts';
import type { Clock } from '../clock.ts';
import { readDiagnosticContext } from '../diagnostics/diagnosticEvents.ts';
import type { Diagnostics } from '../diagnostics/diagnostics.ts';
import type { DepartureGroundSample } from '../diagnostics/simulatorState.ts';
import type { PushToWindow } from '../handlers.ts';
import type { SaveStore } from '../save/saveStore.ts';
import { readLocalActiveMission } from '../save/storedMission.ts';
import { readWrittenPort } from './backendPort.ts';
import {
  type BackendDiagnosticHook,
  defaultDeps,
  type SimBackend,
  startDevelopmentSimBackend,
  startPackagedSimBackend,
} from './simBackend.ts';
import { createSimBridge } from './simBridge.ts';

interface SimulatorLinkServices {
  readonly desktop: Pick<Desktop, 'packaged' | 'folders'>;
  readonly save: Pick<SaveStore, 'getGameStateDb'>;
  readonly diagnostics: Diagnostics;
  readonly pushToWindow: PushToWindow;
  readonly clock: Clock;
  /** Notes the crash in the stored flight. False: the signal counts for nothing. */
  readonly recordSimulatorCrash: (signal: SimCrashSignal) => boolean | undefined;
  readonly storedFlightCrashed: (offerToken: string) => boolean;
  /** Shows the player's position to other players. */
  readonly livePositionPublisher: {
    readonly handleTelemetry: (sample: FlightData) => void;
    readonly telemetryUnavailable: () => void;
  };
}

/** For what runs beside a game started from the project folder. */
const flightDataNews = channel('wingloom:flight-data');

export const createSimulatorLink = (services: SimulatorLinkServices) => {
  const { desktop, save, diagnostics, livePositionPublisher, clock } = services;
  const { localDiagnostics, recordConnectionDiagnostic, runtimeDiagnostics, simulatorState } = diagnostics;
  /** Null: there is none. Undefined while this program has started none, and whoever runs may have been started for it. */
  let simBackend: SimBackend | null | undefined;

  const bridge = createSimBridge({
    pushToWindow: services.pushToWindow,
    clock,
    findBackend: async () => {
      if (simBackend) return simBackend.findPlace();
      const port = simBackend === undefined ? readWrittenPort() : null;
      return port === null ? null : { port };
    },
    callbacks: {
      stampTelemetry: runtimeDiagnostics.receive,
      onTraceSnapshot: runtimeDiagnostics.backend,
      onCrash: services.recordSimulatorCrash,
      onDiagnostic: (event) => {
        // The link tries again every three seconds: an evening without the backend would push out all that came before.
        const isRepeated = event === 'BRIDGE_DISCONNECTED' && event === simulatorState.diagnosticConnectionState;
        simulatorState.diagnosticConnectionState = event;
        if (!isRepeated) recordConnectionDiagnostic(event);
      },
      onHealthDiagnostic: (report) => recordConnectionDiagnostic('SIM_RECOVERY', readDiagnosticContext('SIM_RECOVERY', report)),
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

  /** The page may only hear of a crash that the stored flight has, too. */
  const isCrashStored = (): boolean => {
    const token = readLocalActiveMission(save.getGameStateDb())?.token;
    return typeof token === 'string' && services.storedFlightCrashed(token);
  };

  const recordBackendDiagnostic: BackendDiagnosticHook = (event, context) => localDiagnostics.record({ event, context });

  return {
    handlers: {
      'sim:get-current-status': () => {
        bridge.informPage();
        return bridge.getCurrentSimConnected();
      },
      'sim:get-current-flight-state': () => {
        const { crash, ...state } = bridge.getCurrentFlightState();
        return crash && isCrashStored() ? { ...state, crash } : state;
      },
      'sim:get-airport-facility': bridge.requestAirportFacility,
      'sim:set-poll-rate': (ms) => {
        bridge.setPollRate(ms);
        return true;
      },
    } satisfies Partial<Handlers>,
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
    connect: bridge.connect,
    /** For good: the window is gone. */
    disconnect: () => {
      bridge.destroy();
      simulatorState.departureGroundSample = null;
    },
  };
};

const departureGroundSample = (sample: FlightData, at: number): DepartureGroundSample => {
  const { latitude, longitude, groundSpeed, onGround, isSlewActive } = sample;
  const { atcType, title, atcModel, liveryName, liveryFolder } = sample;
  return { latitude, longitude, groundSpeed, onGround, isSlewActive, at, atcType, title, atcModel, liveryName, liveryFolder };
};
