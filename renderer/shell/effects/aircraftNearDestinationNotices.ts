/**
 * Writes two lines into the event log for each arriving aircraft: when it approaches the airport, and shortly before it lands.
 */
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { TransitInfo } from '../../../rules/fleet/aircraftMovedWithoutMission.ts';
import { parseServerTimeMs, type ServerMs } from '../../../rules/times.ts';
import { formatAircraftLabel } from '../../looks/aircraftNames.ts';
import { addEventLogLine } from '../../state/eventLogLines.ts';
import { type EventLogCategory, useEventLogStore } from '../../state/eventLogStore.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import type { TextKey } from '../../texts/texts.ts';

/** How long before the arrival the two notices appear, for hired crews' missions and for returns to the hub. */
const APPROACH_THRESHOLD_MS = 30 * 60_000;
const LANDING_THRESHOLD_MS = 5 * 60_000;
/** Ferries and deliveries are shorter trips, so their notices come closer to the arrival. */
const FERRY_APPROACH_THRESHOLD_MS = 60_000;
const FERRY_LANDING_THRESHOLD_MS = 30_000;

interface Arriving {
  readonly acName: string;
  readonly toIcao: string;
  readonly remainMs: number;
}
interface AiMissionProximityTarget extends Arriving {
  readonly missionId: number;
}
interface FerryProximityTarget extends Arriving {
  readonly aircraftId: number;
  readonly etaIso: string;
  readonly isHubMove: boolean;
}

interface Notice {
  readonly key: string;
  readonly text: TextKey;
  /** How many milliseconds before the arrival the notice is due. */
  readonly threshold: number;
}

const tellOnce = (category: EventLogCategory, { acName, toIcao, remainMs }: Arriving, notices: readonly Notice[]): void => {
  const { markNotifiedOnce } = useEventLogStore.getState();
  for (const { key, text, threshold } of notices) {
    if (remainMs <= threshold && markNotifiedOnce(key))
      addEventLogLine(category, text, { ac: acName, to: msfsAirportCode(toIcao) });
  }
};

export const checkAiMissionProximity = (targets: readonly AiMissionProximityTarget[]): void => {
  for (const target of targets) {
    const trip = `ai:${target.missionId}`;
    tellOnce('aimission', target, [
      { key: `${trip}:approach`, text: 'evlog_ai_approaching', threshold: APPROACH_THRESHOLD_MS },
      { key: `${trip}:landing`, text: 'evlog_ai_landing', threshold: LANDING_THRESHOLD_MS },
    ]);
  }
};

/** Writes each of the two notices only once for each trip. A new time of arrival counts as a new trip. */
export const checkFerryProximity = (targets: readonly FerryProximityTarget[]): void => {
  for (const target of targets) {
    const trip = `ferry:${target.aircraftId}:${target.etaIso}`;
    const [approach, landing] = target.isHubMove
      ? [APPROACH_THRESHOLD_MS, LANDING_THRESHOLD_MS]
      : [FERRY_APPROACH_THRESHOLD_MS, FERRY_LANDING_THRESHOLD_MS];
    tellOnce('ferry', target, [
      { key: `${trip}:approach`, text: 'evlog_ferry_approaching', threshold: approach },
      { key: `${trip}:landing`, text: 'evlog_ferry_landing', threshold: landing },
    ]);
  }
};

export const toFerryProximityTargets = (
  moving: readonly (OwnedAircraft & TransitInfo)[],
  now: ServerMs,
): FerryProximityTarget[] =>
  moving.map((aircraft) => ({
    aircraftId: aircraft.id,
    acName: formatAircraftLabel(aircraft),
    toIcao: aircraft.toIcao,
    etaIso: aircraft.etaIso,
    isHubMove: aircraft.hub_move_eta !== null,
    remainMs: parseServerTimeMs(aircraft.etaIso) - now,
  }));
