/** The simulator link in one word, as the bar at the top shows it. */
import {
  hasValidFlightTelemetryNumbers,
  isMissionTelemetryFresh,
  MISSION_TELEMETRY_FRESH_MS,
} from '../../rules/flight/telemetryChecks.ts';
import { isPaused, type SimConnect } from '../state/simConnectStore.ts';
import type { TextKey } from '../texts/texts.ts';

export type HudSimStatus =
  'UNKNOWN' | 'BRIDGE_LOST' | 'SIM_LOST' | 'WAITING' | 'PAUSED' | 'DATA_WAITING' | 'DATA_STALE' | 'INVALID_DATA' | 'HEALTHY';

/** Also the name of a style class. */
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

/** Nothing that a player does on purpose: during a mission these are faults. */
const faults: ReadonlySet<HudSimStatus> = new Set(['BRIDGE_LOST', 'SIM_LOST', 'DATA_WAITING', 'DATA_STALE', 'INVALID_DATA']);

export const hudSimTone = (status: HudSimStatus, hasMission: boolean): HudSimTone =>
  hasMission && faults.has(status) ? 'mission-error' : HUD_SIM_PRESENTATION[status].tone;

export const hudSimStatus = (link: SimConnect, now = Date.now()): HudSimStatus => {
  const { simConnected, bridgeConnected, simState, simSessionActive, flightData } = link;
  if (simConnected === null) return 'UNKNOWN';
  if (!bridgeConnected) return 'BRIDGE_LOST';
  if (!simConnected) return 'SIM_LOST';
  if (simState === 0 || simSessionActive === false) return 'WAITING';
  if (isPaused(link)) return 'PAUSED';
  if (!flightData) return 'DATA_WAITING';
  if (!isMissionTelemetryFresh(flightData, now)) return 'DATA_STALE';
  // Whatever the rate of the simulation is.
  const isValid = hasValidFlightTelemetryNumbers({ ...flightData, simRate: 1 }) && Number.isFinite(flightData.altitude);
  return isValid ? 'HEALTHY' : 'INVALID_DATA';
};

/** How long the status holds when nothing more arrives. Null: until there is news. */
export const staleInMs = ({ flightData }: SimConnect, status: HudSimStatus, now = Date.now()): number | null =>
  status === 'HEALTHY' && flightData ? Math.max(1, flightData.receivedAt + MISSION_TELEMETRY_FRESH_MS + 1 - now) : null;
