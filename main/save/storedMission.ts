/** Reads and writes the player's one mission in the save. */
import type { Database } from 'better-sqlite3';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { activeMissionShape, missionProgressShape } from '../../rules/records/missionShapes.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import { fittingOrNull, type Shape } from '../../rules/valueShapes.ts';
import { isGeneralCrewMission, markMissionCrewSyncRequired, readMissionCrewSnapshot } from './crewSnapshotInMission.ts';

export interface StoredMission {
  readonly mission: ActiveMission | null;
  readonly phase: MissionPhase;
  readonly progress: StoredMissionProgress | null;
}

type MissionColumns = Pick<UserStatusRow, 'active_mission_json' | 'active_mission_phase' | 'active_mission_progress_json'>;

/**
 * Returns the player's mission. Throws when the mission isn't valid JSON. If a damaged mission counted as none, its crew could be
 * changed during the flight.
 */
export const readStoredMissionCrewState = (db: Database): StoredMission => {
  const row = db
    .prepare<[], MissionColumns>(
      'SELECT active_mission_json, active_mission_phase, active_mission_progress_json FROM user_status WHERE id = 1',
    )
    .get();
  return {
    mission: read(row?.active_mission_json, activeMissionShape),
    phase: row?.active_mission_phase ?? 'IDLE',
    progress: read(row?.active_mission_progress_json, missionProgressShape),
  };
};

const read = <Stored>(text: string | null | undefined, shape: Shape<Stored>): Stored | null =>
  fittingOrNull(shape, JSON.parse(text || 'null'));

/** Returns null when there is no mission, or when it can't be read. */
export const readLocalActiveMission = (db: Database): ActiveMission | null => {
  try {
    return readStoredMissionCrewState(db).mission;
  } catch (error) {
    console.error('[v1:mission] 로컬 활성 미션 조회 실패', error);
    return null;
  }
};

export const persistMissionCrew = (db: Database, mission: ActiveMission): void => {
  db.prepare('UPDATE user_status SET active_mission_json = ? WHERE id = 1').run(JSON.stringify(mission));
};

export const storeMission = (
  db: Database,
  mission: ActiveMission,
  phase: MissionPhase,
  progress: StoredMissionProgress | null,
): void => {
  db.prepare(
    `UPDATE user_status SET active_mission_json = ?, active_mission_phase = ?, active_mission_progress_json = ? WHERE id = 1`,
  ).run(JSON.stringify(mission), phase, progress && JSON.stringify(progress));
};

export const storeMissionProgress = (db: Database, progress: StoredMissionProgress): void => {
  db.prepare('UPDATE user_status SET active_mission_progress_json = ? WHERE id = 1').run(JSON.stringify(progress));
};

export const clearStoredMission = (db: Database): void => {
  db.exec(`UPDATE user_status SET active_mission_json = NULL, active_mission_phase = 'IDLE', active_mission_progress_json = NULL
    WHERE id = 1`);
};

/**
 * Marks the crew of the stored mission as unconfirmed, so that the server has to accept the crew again. Does nothing after the
 * departure.
 */
export const markStoredMissionCrewSyncRequired = (db: Database): void => {
  const { mission, phase } = readStoredMissionCrewState(db);
  if (!mission || !isGeneralCrewMission(mission) || phase !== 'IDLE' || readMissionCrewSnapshot(mission)?.locked) return;
  persistMissionCrew(db, markMissionCrewSyncRequired(mission));
};

/** Whether the server has worked out the pay for this mission. From then on, only a click by the player ends the mission. */
export const isReadyMatchingActiveMission = (db: Database, offerToken: string): boolean => {
  const { mission, progress } = readStoredMissionCrewState(db);
  const { ready, settlement } = progress?.settlementPrep ?? {};
  const isItsMission = mission?.token === offerToken && !mission.isCheckRide && !mission.isCompetitive;
  return isItsMission && ready === true && Boolean(settlement);
};

interface MissionIdentity {
  readonly kind: 'offer' | 'competitive';
  readonly value: string;
}

/** Clears the mission if it is still the active one and its pay isn't ready. Returns whether it was cleared. */
export const clearMatchingActiveMission = (db: Database, { kind, value }: MissionIdentity): boolean =>
  db
    .transaction(() => {
      const { mission } = readStoredMissionCrewState(db);
      const isIt = mission !== null && (kind === 'offer' ? mission.token : mission.competitiveContractId) === value;
      if (!isIt || (kind === 'offer' && isReadyMatchingActiveMission(db, value))) return false;
      clearStoredMission(db);
      return true;
    })
    .immediate();

/** Whether the server has refused the crew of this mission for good. */
export const preservedMissionCrewBlock = (db: Database, offerToken: string): boolean => {
  const { mission, progress } = readStoredMissionCrewState(db);
  return (
    mission?.token === offerToken && isGeneralCrewMission(mission) && progress?.settlementPrep?.blockedCode === 'CREW_INVALID'
  );
};
