/** How long it takes to bring an aircraft to the main hub. */
import { distanceNm, interpolatePosition } from '../flight/greatCircle.ts';
import type { AiMissionRow } from '../records/autonomousMissions.ts';
import type { Position } from '../records/columnTypes.ts';
import { calcFerryDurationMs, MIN_DURATION_MS } from './ferry.ts';

export const hubMoveDurationMs = (from: Position, hub: Position, cruiseSpeedKts: number): number =>
  calcFerryDurationMs(distanceNm(from, hub), cruiseSpeedKts);

/** The server moves an aircraft to the hub at this speed when its mission is cancelled. */
const SERVER_SPEED_KTS = 460;

type MissionLeg = Pick<AiMissionRow, 'from_icao' | 'to_icao' | 'elapsed_sec' | 'total_sec' | 'server_session_id'>;

/**
 * Returns how long an aircraft on an autonomous mission takes to reach the hub: `nowMs` if it leaves the mission now,
 * `reservedMs` if it lands first. Null means that an airport is unknown. `cruiseSpeedKts` comes from `ferrySpeedKts`.
 */
export const estimateAiHubMoveDurations = (
  mission: MissionLeg,
  hubIcao: string,
  airports: ReadonlyMap<string, Position>,
  cruiseSpeedKts: number,
): { nowMs: number | null; reservedMs: number | null } => {
  const hub = airports.get(hubIcao);
  const departure = airports.get(mission.from_icao);
  const arrival = airports.get(mission.to_icao);

  const nowMs = (): number | null => {
    const isServerRun = mission.server_session_id !== null;
    if (!hub || !departure || !arrival || mission.total_sec <= 0) return isServerRun ? null : MIN_DURATION_MS;
    const progress = Math.min(1, Math.max(0, mission.elapsed_sec / mission.total_sec));
    const place = interpolatePosition(departure, arrival, progress);
    if (!isServerRun) return hubMoveDurationMs(place, hub, cruiseSpeedKts);
    return Math.round(hubMoveDurationMs(place, hub, SERVER_SPEED_KTS) / 1000) * 1000;
  };
  const reservedMs = (): number | null => {
    if (mission.to_icao === hubIcao) return 0;
    return hub && arrival ? hubMoveDurationMs(arrival, hub, cruiseSpeedKts) : null;
  };
  return { nowMs: nowMs(), reservedMs: reservedMs() };
};
