/** Sums up the link to the simulator in one word, for the bar at the top. */
import {
  hasValidFlightTelemetryNumbers,
  isMissionTelemetryFresh,
  MISSION_TELEMETRY_FRESH_MS,
} from '../../rules/flight/telemetryChecks.ts';
import { isSimulatorPaused, type SimConnect } from '../state/simConnectStore.ts';
import type { TextKey } from '../texts/texts.ts';

export type HudSimStatus =
  'UNKNOWN' | 'BRIDGE_LOST' | 'SIM_LOST' | 'WAITING' | 'PAUSED' | 'DATA_WAITING' | 'DATA_STALE' | 'INVALID_DATA' | 'HEALTHY';

/** These are also the names of CSS classes. */
type HudSimTone = 'connected' | 'disconnected' | 'mission-error';

interface Presentation {
  readonly tone: HudSimTone;
  readonly textKey: TextKey;
}

export const HUD_SIM_PRESENTATION: Readonly<Record<HudSimStatus, Presentation>> = {
  UNKNOWN: { tone: 'disconnected', textKey: 'hud_sim_checking' },
  BRIDGE_LOST: { tone: 'disconnected', textKey: 'hud_sim_bridge_lost' },
  SIM_LOST: { tone: 'disconnected', textKey: 'hud_sim_lost' },
  WAITING: { tone: 'disconnected', textKey: 'hud_sim_waiting' },
  PAUSED: { tone: 'disconnected', textKey: 'hud_sim_paused' },
  DATA_WAITING: { tone: 'disconnected', textKey: 'hud_sim_data_waiting' },
  DATA_STALE: { tone: 'disconnected', textKey: 'hud_sim_data_stale' },
  INVALID_DATA: { tone: 'disconnected', textKey: 'hud_sim_invalid' },
  HEALTHY: { tone: 'connected', textKey: 'hud_sim_receiving' },
};

/** The states that no player causes on purpose. During a mission, they are shown as errors. */
const faults: ReadonlySet<HudSimStatus> = new Set(['BRIDGE_LOST', 'SIM_LOST', 'DATA_WAITING', 'DATA_STALE', 'INVALID_DATA']);

export const hudSimTone = (status: HudSimStatus, hasMission: boolean): HudSimTone =>
  hasMission && faults.has(status) ? 'mission-error' : HUD_SIM_PRESENTATION[status].tone;

export const hudSimStatus = (link: SimConnect, now = Date.now()): HudSimStatus => {
  const { simConnected, bridgeConnected, simState, simSessionActive, flightData } = link;
  if (simConnected === null) return 'UNKNOWN';
  if (!bridgeConnected) return 'BRIDGE_LOST';
  if (!simConnected) return 'SIM_LOST';
  if (simState === 0 || simSessionActive === false) return 'WAITING';
  if (isSimulatorPaused(link)) return 'PAUSED';
  if (!flightData) return 'DATA_WAITING';
  if (!isMissionTelemetryFresh(flightData, now)) return 'DATA_STALE';
  // The simulation rate doesn't matter here, so the check gets the valid rate 1.
  const isValid = hasValidFlightTelemetryNumbers({ ...flightData, simRate: 1 }) && Number.isFinite(flightData.altitude);
  return isValid ? 'HEALTHY' : 'INVALID_DATA';
};

/** Returns in how many milliseconds the last sample will be too old. Null means that the status can't change just by waiting. */
export const msUntilStale = ({ flightData }: SimConnect, status: HudSimStatus, now = Date.now()): number | null =>
  status === 'HEALTHY' && flightData ? Math.max(1, flightData.receivedAt + MISSION_TELEMETRY_FRESH_MS + 1 - now) : null;
