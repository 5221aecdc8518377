/** Advances the crews' missions by half a minute every half minute, while the player flies and for a while before and after. */
import { isCompetitivePreDeparture, shouldAdvanceAiEmployeeProgress } from '../../rules/flight/restrictionsDuringMission.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { isSimulatorPaused, useSimConnectStore } from '../state/simConnectStore.ts';
import { areCrewsWorking } from './dispatch.ts';

export const TICK_SEC = 30;

const hasArrived = ({ elapsed_sec, total_sec }: AiMissionRow): boolean => elapsed_sec >= total_sec;

/** Returns why the crews' missions can't advance now, or null when they can. */
const findObstacle = (flying: readonly AiMissionRow[]): string | null => {
  const { activeMission, evaluateAiProgressTick } = useMissionStore.getState();
  const { flightData: sample } = useSimConnectStore.getState();
  if (!activeMission) return 'noActiveMission';
  if (isSimulatorPaused()) return 'paused';
  if (!areCrewsWorking()) return isCompetitivePreDeparture(activeMission) ? 'competitivePreDeparture' : 'noFlightData';
  const tick = {
    lat: sample?.latitude ?? null,
    lon: sample?.longitude ?? null,
    groundSpeed: sample?.groundSpeed ?? 0,
    hasProgressingAiMission: flying.some((row) => row.total_sec <= 0 || !hasArrived(row)),
  };
  return shouldAdvanceAiEmployeeProgress(activeMission, () => evaluateAiProgressTick(tick)) ? null : 'noGraceOrMovement';
};

/**
 * Advances the crews' missions by one tick. Returns false when they can't advance now. After a crew's arrival, `onArrival` is
 * called at every tick until the mission is completed.
 */
export const advanceCrewMissions = (onArrival: (row: AiMissionRow) => void): boolean => {
  const { aiActiveMissions, setAiActiveMissions } = usePlayerStore.getState();
  const flying = aiActiveMissions.filter(({ status }) => status === 'ACTIVE');
  const obstacle = findObstacle(flying);
  if (obstacle) {
    window.v1API.diagMark(`aiTick:blocked:${obstacle}`);
    return false;
  }
  const told = flying.map((row) => `${row.id}=${Math.round(row.elapsed_sec)}/${Math.round(row.total_sec)}`).join(',');
  window.v1API.diagMark(`aiTick:run:active=${flying.length}:${told || 'none'}`);

  const advanced = new Map(
    flying.map((row) => {
      const elapsed_sec = row.elapsed_sec + TICK_SEC;
      return [row.id, { ...row, elapsed_sec: row.total_sec > 0 ? Math.min(elapsed_sec, row.total_sec) : elapsed_sec }];
    }),
  );
  setAiActiveMissions((rows) => rows.map((row) => advanced.get(row.id) ?? row));
  for (const row of advanced.values()) {
    const { id, elapsed_sec } = row;
    window.aiMissionsAPI.upsert({ id, elapsed_sec }).catch((error) => console.warn('[AI] progress not saved:', error));
    if (hasArrived(row)) onArrival(row);
  }
  return true;
};
